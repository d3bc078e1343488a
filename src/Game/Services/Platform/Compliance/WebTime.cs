using System.Globalization;

namespace Thornveil;

/// <summary>The time as a web server tells it, for rules that must not trust the clock of the device.</summary>
static class WebTime
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    /// <summary>The date header of the page; empty when it has none, null when the request fails.</summary>
    public static async Task<string?> FetchDateHeader(Uri page)
    {
        try
        {
            using var client = new HttpClient { Timeout = Patience };
            using var answer = await client.GetAsync(page, HttpCompletionOption.ResponseHeadersRead).ConfigureAwait(false);
            if (!answer.IsSuccessStatusCode) return null;
            return answer.Headers.NonValidated.TryGetValues("Date", out var date) ? date.ToString() : "";
        }
        catch (Exception e) when (e is HttpRequestException or TaskCanceledException or NotSupportedException)
        {
            return null;
        }
    }

    /// <summary>"Sat, 26 Dec 2026 11:00:00 GMT", or with "GMT+0800", as local time; the smallest date when it is none.</summary>
    public static DateTime FormattingGMT(string gmt)
    {
        string text = gmt.Contains("+0") ? gmt.Replace("GMT", "") : gmt;
        if (DateTime.TryParse(text, CultureInfo.InvariantCulture, out var localTime)) return localTime;
        Log.Info($"[Main] \"{gmt}\" is no date.");
        Debug.LogError("时间转换错误...");
        return DateTime.MinValue;
    }
}
