using Engine.Storage;
using Thornveil.Network;

namespace Thornveil.Tests;

public class DeviceIdTests
{
    [Fact]
    public void ACopyOfTheDataFolderIsAnotherPlayer()
    {
        string id, file;
        using (new RunningApp())
        {
            id = DeviceId.ReadOrCreate();
            Assert.Equal(id, DeviceId.ReadOrCreate());
            file = File.ReadAllText(DataFolder.PathOf("device-id"));
        }
        using (new RunningApp())
        {
            File.WriteAllText(DataFolder.PathOf("device-id"), file);
            Assert.NotEqual(id, DeviceId.ReadOrCreate());
        }
    }
}
