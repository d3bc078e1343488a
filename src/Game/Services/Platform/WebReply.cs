using System.Text;
using System.Text.Json;

namespace Thornveil.Platform;

/// <summary>
/// The answer of a service that is told secrets or is believed about a person, and is therefore asked over https only.
/// </summary>
/// <param name="Error">Why there is no text. It never holds the address, which may hold a password.</param>
public sealed record WebReply(string Text, string? Error = null)
{
    /// <summary>A POST when there is a body, otherwise a GET. The task never fails.</summary>
    public static async Task<WebReply> Ask(string address, (string Name, string Value)[] query, HttpContent? body = null)
    {
        string fields = string.Join('&', query.Select(field => $"{field.Name}={Uri.EscapeDataString(field.Value)}"));
        if (!Uri.TryCreate($"{address}?{fields}", UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttps)
            return new("", "未设置 https 服务地址");
        try
        {
            using var patience = new CancellationTokenSource(HttpUtil.QueryTimeout);
            using var request = new HttpRequestMessage(body is null ? HttpMethod.Get : HttpMethod.Post, uri) { Content = body };
            using var response = await HttpUtil.Client.SendAsync(request, patience.Token).ConfigureAwait(false);
            return response.IsSuccessStatusCode
                ? new(Encoding.UTF8.GetString(await response.Content.ReadAsByteArrayAsync().ConfigureAwait(false)))
                : new("", $"HTTP {(int)response.StatusCode}");
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException)
        {
            return new("", e is HttpRequestException failure ? $"{failure.HttpRequestError}" : "Timeout");
        }
    }

    /// <summary>
    /// A member of the JSON object that the text is, whether sent as number or string; empty when there is none.
    /// </summary>
    public string this[string name]
    {
        get
        {
            try
            {
                using var json = JsonDocument.Parse(Text);
                return json.RootElement is { ValueKind: JsonValueKind.Object } root && root.TryGetProperty(name, out var value)
                    ? value.ToString()
                    : "";
            }
            catch (JsonException)
            {
                return "";
            }
        }
    }

    public long? Number(string name) => long.TryParse(this[name], out long number) ? number : null;
}
