using System.Collections;
using Engine.Interface;
using Engine.Scene;
using Engine.Time;
using static Thornveil.MapEditor.MapEditorConstants;

namespace Thornveil.MapEditor;

/// <summary>The editor's first screen: a card for each work, newest first.</summary>
public sealed class MapEditorWorkListView : Behaviour
{
    const int SectionWidth = 128, SectionHeight = 96;

    public SceneObject content = null!;
    public MapEditorWorkItemView workItemTemplate = null!;

    MapEditorRepository repository = null!;
    Action<MapDocument> openDocument = null!;

    public void Initialize(MapEditorSession session, Action<MapDocument> open)
    {
        repository = session.Repository;
        openDocument = open;
        Object.Find("[CLK]Back")!.Wire(() => session.Close(save: false));
        Object.Find("[CLK]NewSection")!.Wire(() => MapEditorTextPrompt.Show(Object, "新建章节名称", "新房屋", CreateSection));
        Object.Find("[CLK]NewFullWorld")!.Wire(() => MapEditorTextPrompt.Show(Object, "新建世界名称", "新完整地图", CreateFullWorld));
    }

    public void Refresh()
    {
        Guarded(repository.SeparateCopies);
        foreach (var row in content.Children.Where(row => row != workItemTemplate.Object).ToList()) row.DestroyNow();
        var works = repository.ListLatest();
        Object.Find("Empty")!.Active = works.Count == 0;
        foreach (var (index, work) in works.Index())
        {
            var row = workItemTemplate.Object.Instantiate(content);
            row.Name = $"Work{index + 1}";
            row.Active = true;
            Bind(row.Get<MapEditorWorkItemView>()!, work);
        }
    }

    public void CreateSection(string displayName) => CreateAndOpen(MapWorkType.Section, SectionWidth, SectionHeight, displayName);

    public void CreateFullWorld(string displayName) => CreateAndOpen(MapWorkType.FullWorld, MaxWidth, MaxHeight, displayName);

    public void CreateAndOpen(MapWorkType type, int width, int height, string displayName) => Open(() =>
    {
        var document = MapDocument.Create(displayName, author: "", type, width, height);
        repository.Save(document);
        return document;
    });

    public void OpenWork(string workGuid) => Open(() => repository.LoadLatest(workGuid));

    public void DuplicateWork(string workGuid) => Change(() => repository.Duplicate(workGuid));

    public void PromptRenameWork(string workGuid, string currentName) =>
        MapEditorTextPrompt.Show(Object, "重命名作品", currentName, name => RenameWork(workGuid, name));

    public void RenameWork(string workGuid, string displayName) => Change(() => repository.Rename(workGuid, displayName));

    public void AskToDeleteWork(string workGuid, string name) =>
        TipsManager.GetInstance().Confirm($"确定删除[{name}]吗？", () => DeleteWork(workGuid), yes: "删除");

    public void DeleteWork(string workGuid) => Change(() => repository.Delete(workGuid));

    /// <summary>Packages come from strangers and can fail in many ways; each ends only the action that met it.</summary>
    static void Guarded(Action action)
    {
        try
        {
            action();
        }
        catch (Exception failure)
        {
            Debug.LogError($"[MapEditor] {failure}");
            TipsManager.GetInstance().AddTips($"操作失败：{MapEditorSession.ReasonOf(failure)}");
        }
    }

    void Open(Func<MapDocument> read) => StartRoutine(OpenSteps(read));

    /// <summary>A whole world takes several frames to read, so another thread does it, while the list is locked.</summary>
    IEnumerator OpenSteps(Func<MapDocument> read)
    {
        var list = Object.GetOrAdd<OpacityGroup>();
        list.Interactable = false;
        var reading = Task.Run(read);

        // Scripted frames must not depend on the speed of the disk.
        if (Clock.IsScripted) Task.WaitAny(reading);
        else yield return reading;
        list.Interactable = true;
        Guarded(() => openDocument(reading.GetAwaiter().GetResult()));
    }

    void Bind(MapEditorWorkItemView row, MapPackageManifest work)
    {
        string guid = work.workGuid;
        row.Show(work);
        row.openButton.Clicked += () => OpenWork(guid);
        row.duplicateButton.Clicked += () => DuplicateWork(guid);
        row.deleteButton.Clicked += () => AskToDeleteWork(guid, work.displayName);
        row.renameButton.Clicked += () => PromptRenameWork(guid, work.displayName);
        if (Attempt.TryRead(() => File.ReadAllBytes(repository.GetThumbnailPath(guid)), out byte[]? png, out _))
            row.ShowThumbnail(png);
    }

    void Change(Action change) => Guarded(() =>
    {
        change();
        Refresh();
    });
}
