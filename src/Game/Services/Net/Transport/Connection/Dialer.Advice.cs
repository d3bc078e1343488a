using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;

namespace Thornveil.Network;

public sealed partial class Dialer
{
    public const string LineIsGone = "连接断开了，服务器可能已经关闭。\n请稍后再试。";

    const string IsNoRelay = "这个地址上是别的服务器，不是联机服务器。\n请核对地址和端口。";
    const string NobodyAnswers = "服务器没有回应。\n请核对地址，并确认那台电脑开着，\n防火墙也允许连接这个端口。";
    const string IsFull = "服务器不接受新的连接，可能已经满员。\n请稍后再试。";

    /// <summary>A release has the relay beside the game. Among the sources lies a script, which Windows does not run.</summary>
    static string RelayCommand =>
        !OperatingSystem.IsWindows() ? "./relay"
        : File.Exists(Path.Combine(AppContext.BaseDirectory, "relay.exe")) ? @".\relay.exe"
        : "dotnet run --project src/Relay --";

    /// <summary>A full relay may hang up, and so does one that has been spoken to in the clear.</summary>
    string HungUp => relay.Scheme == "wss" ? IsFull : "服务器断开了连接。\n如果它只接受加密的连接，地址要以 wss:// 开头；\n不然就是满员了，请稍后再试。";

    /// <summary>
    /// What happened, and what helps. After a certificate fault, never suggest a line that everybody can read.
    /// </summary>
    public string Explain(Exception fault)
    {
        if (certificateFaults != SslPolicyErrors.None) return ExplainCertificate();
        if (answer != 0) return ExplainAnswer();

        // A server that is not encrypted answers with what no encrypted one would say. One that hangs up may well be encrypted.
        var root = fault.GetBaseException();
        if (root is AuthenticationException)
            return "这台服务器没有加密。\n请服主加上 --certificate 运行；\n只有在自家的局域网里，才可以改用 ws:// 地址。";
        if (proxy is not null)
            return $"经过系统设置的代理 {proxy.Authority} 没有接通。\n请确认服务器开着，或在系统里关掉代理再试。";

        return root switch
        {
            SocketException failure => ExplainSocket(failure.SocketErrorCode),
            TimeoutException => NobodyAnswers,
            IOException => HungUp,
            HttpRequestException { HttpRequestError: HttpRequestError.InvalidResponse } => IsNoRelay,
            _ when relay.Scheme == "wss" => "加密的连接没有建立起来。\n请告诉服主。",
            _ => LineIsGone,
        };
    }

    string ExplainSocket(SocketError error) => error switch
    {
        SocketError.HostNotFound or SocketError.NoData or SocketError.TryAgain =>
            "找不到这个地址。\n请核对有没有写错，并看看这台电脑有没有联网。",
        SocketError.ConnectionRefused => $"这个地址的 {relay.Port} 端口上没有联机服务器。\n" + (relay.Scheme == "wss"
            ? "请核对地址和端口，或请服主开服。"
            : $"请一位朋友运行\n{RelayCommand} --listen 0.0.0.0:{Wire.DefaultPort}\n其他人启动游戏时加上 --server 他的地址"),
        SocketError.ConnectionReset or SocketError.ConnectionAborted => HungUp,
        SocketError.Shutdown or SocketError.NotConnected => HungUp,
        SocketError.HostUnreachable or SocketError.HostDown or SocketError.TimedOut => NobodyAnswers,
        _ => "这台电脑连不上那个地址。\n请检查网络连接。",
    };

    string ExplainCertificate()
    {
        if (certificateFaults.HasFlag(SslPolicyErrors.RemoteCertificateNameMismatch))
            return "服务器的证书不是发给这个名字的，\n对方可能不是你要找的服务器。\n请向服主核对地址。";
        return isOutOfDate
            ? "服务器的证书不在有效期内。\n请看看这台电脑的日期对不对；\n日期没错，就请服主更新证书。"
            : "服务器的证书不受信任，可能有人在冒充它。\n请服主换用可信机构签发的证书。";
    }

    string ExplainAnswer() => answer switch
    {
        HttpStatusCode.SwitchingProtocols => LineIsGone,
        HttpStatusCode.ServiceUnavailable or HttpStatusCode.TooManyRequests => IsFull,
        HttpStatusCode.BadRequest when relay.Scheme == "ws" => "服务器只接受加密的连接。\n请把地址改成 wss:// 开头的。",
        HttpStatusCode.BadGateway or HttpStatusCode.GatewayTimeout => "对方的网页服务器开着，联机服务器却没有运行。\n请告诉服主。",
        _ => IsNoRelay,
    };
}
