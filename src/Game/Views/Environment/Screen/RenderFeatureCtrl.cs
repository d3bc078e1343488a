using Engine.Input;
using Engine.Interface;
using Engine.Scene;
using Engine.Storage;
using ThornveilWorldSystem;

namespace Thornveil;

/// <summary>A developer's switches for the passes of the world's picture, and keys to try the screen effects.</summary>
public sealed class RenderFeatureCtrl : ViewBase
{
    const string Content = "Content", Toggles = $"{Content}/Toggles", Click = "[CLK]";
    const int ResolutionSteps = 7, UnlitSlot = 10;

    static readonly Vector2 FullResolution = new(1500, 750);

    /// <summary>The <see cref="SceneRenderer.Slots"/> that each toggle switches.</summary>
    static readonly IReadOnlyDictionary<string, int[]> SlotsOf = new Dictionary<string, int[]>
    {
        ["Creature"] = [0, 1, 14],
        ["Tile"] = [2, 12],
        ["Tile_Red"] = [3, 13],
        ["Leva"] = [4, 11],
        ["Light"] = [5, 6, 7, 8, 9],
        ["Distortion"] = [16, 17],
        ["WaterRender"] = [18],
    };

    int resolutionIndex;

    static PostEffectManager Picture => PostEffectManager.Instance!;

    protected override void OnInitDone()
    {
        foreach (var toggle in Find(Toggles).Children) toggle.Find("Selected")!.Active = toggle.Name != $"{Click}Blur";
        ShowResolution();
    }

    protected override void OnCLK(SceneObject target)
    {
        switch (target.Name)
        {
            case "[CLK]Switch": Find(Content).Active = !Find(Content).Active; break;
            case "[CLK]BtnLeft": StepResolution(+1); break;
            case "[CLK]BtnRight": StepResolution(-1); break;
            case "[CLK]DeleteSave": TipsManager.GetInstance().Confirm("删除全部角色和世界？", DeleteSaves, yes: "删除"); break;
            default:
                var mark = target.Find("Selected")!;
                mark.Active = !mark.Active;
                Switch(target.Name[Click.Length..], mark.Active);
                break;
        }
    }

    protected override void OnUpdate()
    {
        if (!Find(Content).Active || TextInput.IsActive) return;
        if (Keyboard.WasPressed(Key.F)) Picture.OnBuildingGrid(true);
        if (Keyboard.WasPressed(Key.C)) Picture.OnBuildingGrid(false);
        if (Keyboard.WasPressed(Key.G)) Picture.OnOverHeat(true);
        if (Keyboard.WasPressed(Key.V)) Picture.OnOverHeat(false);
        if (Keyboard.WasPressed(Key.J)) Picture.OnOverCold(true);
        if (Keyboard.WasPressed(Key.N)) Picture.OnOverCold(false);
    }

    void Switch(string toggle, bool isOn)
    {
        var renderer = Picture.Object.Get<SceneRenderer>();
        foreach (int slot in SlotsOf.GetValueOrDefault(toggle, []))
            PostEffectManager.SetRendererFeatureActive(renderer, slot, isOn);
        if (toggle == "Light") PostEffectManager.SetRendererFeatureActive(renderer, UnlitSlot, !isOn);
        if (toggle == "BGRender") Picture.SceneCamera.FindPass("Backdrop")!.Active = isOn;
        if (toggle == "Blur") Facade.Instance.ViewCore.WantBlur(this, isOn);
    }

    /// <summary>Each step is a tenth coarser.</summary>
    void StepResolution(int steps)
    {
        resolutionIndex = Math.Clamp(resolutionIndex + steps, 0, ResolutionSteps - 1);
        var size = FullResolution * (1 - resolutionIndex * 0.1f);
        Picture.OnSetResolution((int)size.X, (int)size.Y);
        ShowResolution();
    }

    void ShowResolution()
    {
        var size = Picture.SceneCamera.PixelSize;
        Find<Label>($"{Content}/Resolution/ValueText").Text = $"{size.X}*{size.Y}";
    }

    static void DeleteSaves()
    {
        // Whoever is still writing would bring a part of them back.
        World.Default!.GetSystem<ThornveilSaveSystem>().FinishNow();
        AccountFiles.Flush();
        try
        {
            ArchiveFolder.Delete(SaveConst.archivePath);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            TipsManager.GetInstance().AddTips($"删除失败：{e.Message}");
        }
    }
}
