global using Thornveil;
global using Vesk.Utils;
