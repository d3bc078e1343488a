using System.Text;
using Engine.Hosting;

namespace Thornveil;

/// <summary>Requests to the game's own server. They run off the frame and answer on the main thread.</summary>
[ResetWithGame(nameof(Reset))]
public static class HttpUtil
{
    static readonly TimeSpan UsualQueryTimeout = TimeSpan.FromSeconds(15), FileTimeout = TimeSpan.FromMinutes(2);
    static readonly HttpClient UsualClient = new() { Timeout = FileTimeout };

    static ReadOnlySpan<byte> Accepted => "{\"status\":1,"u8;

    /// <summary>After this long a request has failed.</summary>
    internal static TimeSpan QueryTimeout { get; set; } = UsualQueryTimeout;

    internal static HttpClient Client { get; set; } = UsualClient;

    /// <summary>Posts a form with the bytes as its field "file".</summary>
    public static void UpLoadFile(
        string url, string fileName, byte[] bytes, Dictionary<string, string> fields, Action onSuccess, Action onError)
    {
        var form = new MultipartFormDataContent { { new ByteArrayContent(bytes), "file", fileName } };
        foreach (var (name, value) in fields) form.Add(new StringContent(value), name);
        _ = Send(url, form, FileTimeout, OnReply, onError);

        void OnReply(byte[] reply)
        {
            Debug.Log($"服务器返回值{Encoding.UTF8.GetString(reply)}");
            if (reply.StartsWith(Accepted)) onSuccess();
            else onError();
        }
    }

    /// <summary>An empty file counts as an error.</summary>
    public static void DownLoadFile(string url, Dictionary<string, string> fields, Action<byte[]> onSuccess, Action onError)
    {
        _ = Send(WithQuery(url, fields), form: null, FileTimeout, OnReply, onError);

        void OnReply(byte[] reply)
        {
            Debug.Log($"服务器返回字节数{reply.Length}");
            if (reply.Length > 0) onSuccess(reply);
            else onError();
        }
    }

    /// <summary>Sends the fields in the address of a GET, which is how the server takes them. The reply may be empty.</summary>
    public static void Post(string url, Dictionary<string, string> fields, Action<byte[]> onSuccess, Action onError) =>
        _ = Send(WithQuery(url, fields), form: null, QueryTimeout, onSuccess, onError);

    static string WithQuery(string url, Dictionary<string, string> fields)
    {
        var pairs = fields.Select(field => $"{field.Key}={Uri.EscapeDataString(field.Value)}");
        return $"{url}?{string.Join('&', pairs)}";
    }

    static async Task Send(string url, HttpContent? form, TimeSpan timeout, Action<byte[]> onReply, Action onError)
    {
        try
        {
            using var patience = new CancellationTokenSource(timeout);
            using var request = new HttpRequestMessage(form is null ? HttpMethod.Get : HttpMethod.Post, url) { Content = form };
            using var response = await Client.SendAsync(request, patience.Token).ConfigureAwait(false);
            byte[] reply = await response.EnsureSuccessStatusCode().Content.ReadAsByteArrayAsync().ConfigureAwait(false);
            MainThread.Post(() => onReply(reply));
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException || IsBadAddress(e))
        {
            Debug.Log($"[HttpUtil] {e.Message}");
            MainThread.Post(onError);
        }
    }

    static bool IsBadAddress(Exception e) => e is UriFormatException or InvalidOperationException or NotSupportedException;

    static void Reset()
    {
        QueryTimeout = UsualQueryTimeout;
        Client = UsualClient;
    }
}
