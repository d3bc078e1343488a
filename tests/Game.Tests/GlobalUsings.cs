global using Thornveil;
global using Vesk.Framework;
global using Vesk.Utils;
