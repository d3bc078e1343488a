using Engine.Hosting;

namespace Thornveil;

/// <summary>Requests to the game's own server. They run off the frame and answer on the main thread.</summary>
public static class HttpUtil
{
    static ReadOnlySpan<byte> Accepted => "{\"status\":1,"u8;

    internal static HttpClient Client { get; set; } = new();

    /// <summary>Posts a form with the bytes as its field "file".</summary>
    public static void UpLoadFile(
        string url, string fileName, byte[] bytes, Dictionary<string, string> fields, Action onSuccess, Action onError)
    {
        var form = new MultipartFormDataContent { { new ByteArrayContent(bytes), "file", fileName } };
        foreach (var (name, value) in fields) form.Add(new StringContent(value), name);
        _ = Send(new(HttpMethod.Post, url) { Content = form }, OnReply, onError);

        void OnReply(byte[] reply)
        {
            if (reply.StartsWith(Accepted)) onSuccess();
            else onError();
        }
    }

    public static void DownLoadFile(string url, Dictionary<string, string> fields, Action<byte[]> onSuccess, Action onError)
    {
        string query = string.Join('&', fields.Select(field => $"{field.Key}={Uri.EscapeDataString(field.Value)}"));
        _ = Send(new(HttpMethod.Get, $"{url}?{query}"), onSuccess, onError);
    }

    /// <summary>An empty reply counts as an error.</summary>
    static async Task Send(HttpRequestMessage request, Action<byte[]> onReply, Action onError)
    {
        byte[] reply = [];
        try
        {
            using var response = await Client.SendAsync(request).ConfigureAwait(false);
            reply = await response.EnsureSuccessStatusCode().Content.ReadAsByteArrayAsync().ConfigureAwait(false);
        }
        catch (Exception e) when (e is HttpRequestException or TaskCanceledException)
        {
            Debug.Log($"[HttpUtil] {e.Message}");
        }
        MainThread.Post(reply.Length > 0 ? () => onReply(reply) : onError);
    }
}
