global using ThornveilWeather;
global using Vesk.Framework;
global using Vesk.Utils;
global using static TestSupport.RunningApp;
global using static Thornveil.Tests.GameFixture;
global using static Thornveil.Tests.Ids;
