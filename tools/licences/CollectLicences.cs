using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Xml.Linq;
using Microsoft.Build.Framework;
using Microsoft.Build.Utilities;

/// <summary>
/// Writes a file of licence texts for each package of which something is published. One that brings no text fails the publish, so
/// that none can be forgotten.
/// </summary>
public class CollectLicences : Task
{
    static readonly string[] Licences = { "LICENSE", "LICENCE", "COPYING" }, Notices = { "NOTICE", "THIRD-PARTY", "THIRDPARTY" };

    [Required]
    public ITaskItem[] PublishedFiles { get; set; }

    /// <summary>Texts by the name of a licence, like "MIT.txt"; and by that of a package, with all that it leaves out.</summary>
    [Required]
    public string TextFolder { get; set; }

    [Required]
    public string TargetFolder { get; set; }

    public override bool Execute()
    {
        if (Directory.Exists(TargetFolder)) Directory.Delete(TargetFolder, recursive: true);
        Directory.CreateDirectory(TargetFolder);

        foreach (var files in PublishedFiles.GroupBy(file => file.GetMetadata("NuGetPackageId")).Where(files => files.Key != ""))
            Collect(files.Key, files.ToList());
        return !Log.HasLoggedErrors;
    }

    void Collect(string package, List<ITaskItem> files)
    {
        var folder = new FileInfo(files[0].GetMetadata("FullPath")).Directory;
        while (folder != null && !folder.EnumerateFiles("*.nuspec").Any()) folder = folder.Parent;

        // The game's own projects are in no package.
        if (folder == null) return;

        var missing = Read(TextFolder, package).ToList();
        var licences = Find(folder, Licences).DefaultIfEmpty(ReadNamed(folder)).Where(text => text != null).ToList();
        var notices = Find(folder, Notices).ToList();
        bool hasLibraries = files.Any(file => file.GetMetadata("AssetType") == "native");

        // Native libraries are mostly the work of others, of whom the package's own licence says nothing.
        if (missing.Count == 0 && (licences.Count == 0 || hasLibraries && notices.Count == 0))
        {
            string what = licences.Count == 0 ? "licence text" : "licence text for its native libraries";
            Log.LogError($"{package} brings no {what}. Put it into {Path.Combine(TextFolder, package)}.txt");
        }
        File.WriteAllText(
            Path.Combine(TargetFolder, package + ".txt"), string.Join("\n\n----\n\n", licences.Concat(missing).Concat(notices)));
    }

    static IEnumerable<string> Find(DirectoryInfo folder, string[] names) =>
        from file in folder.EnumerateFiles()
        where names.Any(file.Name.ToUpperInvariant().StartsWith)
        select File.ReadAllText(file.FullName).Trim();

    static IEnumerable<string> Read(string folder, string name) =>
        from file in new[] { Path.Combine(folder, name + ".txt") }
        where File.Exists(file)
        select File.ReadAllText(file).Trim();

    /// <summary>Many packages only name their licence. Its text needs the copyright holder in front.</summary>
    string ReadNamed(DirectoryInfo folder)
    {
        var facts = XDocument.Load(folder.EnumerateFiles("*.nuspec").Single().FullName).Descendants().ToLookup(
            fact => fact.Name.LocalName, fact => fact.Value);
        string holder = facts["copyright"].Concat(facts["authors"].Select(authors => "Copyright (c) " + authors)).First();
        return Read(TextFolder, facts["license"].FirstOrDefault() ?? "").Select(text => holder + "\n\n" + text).FirstOrDefault();
    }
}
