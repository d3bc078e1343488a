namespace Thornveil.Tests;

public class HttpUtilTests : RunningApp
{
    [Fact]
    public void AQueryIsEscapedAndFailsWhenTheServerNeverAnswers()
    {
        var usualClient = HttpUtil.Client;
        var usualTimeout = HttpUtil.QueryTimeout;
        var server = new SilentServer();
        string? outcome = null;
        HttpUtil.Client = new(server);
        HttpUtil.QueryTimeout = TimeSpan.FromMilliseconds(1);
        HttpUtil.Post("https://localhost/role", new() { ["name"] = "a&b c" }, _ => outcome = "answer", () => outcome = "error");
        HttpUtil.Client = usualClient;
        HttpUtil.QueryTimeout = usualTimeout;

        SpinWait.SpinUntil(HasEnded, TimeSpan.FromMinutes(1));
        Assert.Equal(("/role?name=a%26b%20c", "error"), (server.Asked, outcome));

        bool HasEnded()
        {
            Frames();
            return outcome is not null;
        }
    }

    sealed class SilentServer : HttpMessageHandler
    {
        public string? Asked { get; private set; }

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            Asked = request.RequestUri!.PathAndQuery;
            return new TaskCompletionSource<HttpResponseMessage>().Task.WaitAsync(cancellation);
        }
    }
}
