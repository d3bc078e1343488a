using System.Buffers.Binary;
using Concentus;
using Concentus.Enums;

namespace Workshop.Bench;

/// <summary>
/// Writes and reads Opus in Ogg pages, 48 kHz, packets of 20 ms. What a player returns after it has skipped the pre-skip and
/// stopped at the last page's position is exactly the sound that was written; a loop can be repeated from there without a seam.
/// </summary>
static class OggOpus
{
    const int Frame = Loop.Grid, PacketsPerPage = 40, Settling = 8;

    public static void Write(string path, Recording sound, int bitRate)
    {
        var (packets, skip) = sound.Loops ? EncodeRing(sound, bitRate) : EncodeOnce(sound, bitRate);
        using var file = File.Create(path);
        var pages = new Pages(file);

        byte[] head = [.. "OpusHead"u8, 1, (byte)sound.Channels.Length, 0, 0, 0x80, 0xBB, 0, 0, 0, 0, 0];
        BinaryPrimitives.WriteUInt16LittleEndian(head.AsSpan(10), (ushort)skip);
        pages.Write([head], 0, last: false);
        pages.Write([[.. "OpusTags"u8, 9, 0, 0, 0, .. "Thornveil"u8, 0, 0, 0, 0]], 0, last: false);

        for (int from = 0; from < packets.Count; from += PacketsPerPage)
        {
            int to = Math.Min(from + PacketsPerPage, packets.Count);
            bool last = to == packets.Count;
            pages.Write(packets[from..to], last ? skip + sound.Length : to * Frame, last);
        }
    }

    static (List<byte[]> Packets, int Skip) EncodeOnce(Recording sound, int bitRate)
    {
        var encoder = Encoder(sound, bitRate);
        int frames = (sound.Length + encoder.Lookahead + Frame - 1) / Frame;
        return ([.. Enumerable.Range(0, frames).Select(frame => Encode(encoder, sound, frame))], encoder.Lookahead);
    }

    /// <summary>
    /// Goes round the loop twice and keeps the second round. Its last packets are put before it, so that the decoder meets
    /// the first one in the same state as at the end; the first packet follows once more to complete the last samples.
    /// </summary>
    static (List<byte[]> Packets, int Skip) EncodeRing(Recording sound, int bitRate)
    {
        var encoder = Encoder(sound, bitRate);
        int frames = sound.Length / Frame;
        for (int frame = Math.Max(0, frames - 100); frame < frames; frame++) Encode(encoder, sound, frame);
        var round = Enumerable.Range(0, frames).Select(frame => Encode(encoder, sound, frame)).ToList();
        return ([.. round[^Settling..], .. round, round[0]], Settling * Frame + encoder.Lookahead);
    }

    static IOpusEncoder Encoder(Recording sound, int bitRate)
    {
        OpusCodecFactory.AttemptToUseNativeLibrary = false;        // the managed encoder gives the same bytes everywhere
        var encoder = OpusCodecFactory.CreateEncoder(Sound.Rate, sound.Channels.Length, OpusApplication.OPUS_APPLICATION_AUDIO);
        encoder.Bitrate = bitRate;
        encoder.SignalType = OpusSignal.OPUS_SIGNAL_MUSIC;
        encoder.ForceMode = OpusMode.MODE_CELT_ONLY;
        encoder.UseVBR = true;
        return encoder;
    }

    static byte[] Encode(IOpusEncoder encoder, Recording sound, int frame)
    {
        int channels = sound.Channels.Length;
        var samples = new float[Frame * channels];
        for (int i = 0; i < Frame && frame * Frame + i < sound.Length; i++)
            for (int c = 0; c < channels; c++) samples[i * channels + c] = sound.Channels[c][frame * Frame + i];
        var packet = new byte[1500];
        return packet[..encoder.Encode(samples, Frame, packet, packet.Length)];
    }

    public static float[][] Read(string path)
    {
        var clip = Engine.Audio.SoundFile.Read(path) ?? throw new InvalidDataException($"The game cannot read {path}.");
        var frames = clip.Decode();
        return [.. Enumerable.Range(0, clip.Channels).Select(channel => Array.ConvertAll(frames, frame => frame[channel]))];
    }

    /// <summary>
    /// Ogg pages: a header, the sizes of the packets in steps of 255, the packets, and a checksum over all of it.
    /// </summary>
    sealed class Pages(Stream file)
    {
        static readonly uint[] Checks = [.. Enumerable.Range(0, 256).Select(value =>
        {
            uint check = (uint)value << 24;
            for (int bit = 0; bit < 8; bit++) check = check << 1 ^ ((check & 0x80000000) != 0 ? 0x04C11DB7u : 0);
            return check;
        })];
        int number;

        public void Write(IReadOnlyList<byte[]> packets, long position, bool last)
        {
            byte[] sizes =
            [
                .. packets.SelectMany(packet =>
                    Enumerable.Repeat((byte)255, packet.Length / 255).Append((byte)(packet.Length % 255))),
            ];
            byte flags = (byte)((number == 0 ? 2 : 0) | (last ? 4 : 0));
            byte[] page =
            [
                .. "OggS"u8, 0, flags, .. new byte[8], .. "Thrn"u8, .. new byte[8],
                (byte)sizes.Length, .. sizes, .. packets.SelectMany(packet => packet),
            ];
            BinaryPrimitives.WriteInt64LittleEndian(page.AsSpan(6), position);
            BinaryPrimitives.WriteInt32LittleEndian(page.AsSpan(18), number++);
            uint check = 0;
            foreach (byte value in page) check = check << 8 ^ Checks[check >> 24 ^ value];
            BinaryPrimitives.WriteUInt32LittleEndian(page.AsSpan(22), check);
            file.Write(page);
        }
    }
}
