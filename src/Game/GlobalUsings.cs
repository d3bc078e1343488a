global using Engine.Entities;
global using Thornveil;
global using ThornveilBuffComponent;
global using ThornveilCreatureComponent;
global using ThornveilEffectComponent;
global using ThornveilPlayerComponent;
global using ThornveilUnitComponent;
global using Vesk.Utils;
