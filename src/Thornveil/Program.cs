return Thornveil.Launch.Launcher.Run(args);
