using System.Text;

namespace Thornveil.MapEditor;

/// <summary>The fields that recur in a package's binary files. Texts and blocks of bytes follow their length.</summary>
static class PackageFields
{
    const int MaxTextBytes = ushort.MaxValue;

    public static byte[] Write(Action<BinaryWriter> fill)
    {
        var bytes = new MemoryStream();
        fill(new BinaryWriter(bytes));
        return bytes.ToArray();
    }

    extension(BinaryWriter writer)
    {
        public void WriteText(string text) => writer.WriteSized(Encoding.UTF8.GetBytes(text), MaxTextBytes, "字符串过长");

        public void WriteBlock(byte[] bytes) => writer.WriteSized(bytes, MapPackageCodec.MaxPayloadBytes, "对象扩展数据过大");

        void WriteSized(byte[] bytes, int limit, string tooLong)
        {
            writer.Write(bytes.Length <= limit ? bytes.Length : throw new InvalidDataException(tooLong));
            writer.Write(bytes);
        }
    }

    extension(BinaryReader reader)
    {
        public long BytesLeft => reader.BaseStream.Length - reader.BaseStream.Position;

        public bool ReadMagic(ReadOnlySpan<byte> magic) => magic.SequenceEqual(reader.ReadBytes(magic.Length));

        public int ReadCount(int limit, string outOfRange)
        {
            int count = reader.ReadInt32();
            return count >= 0 && count <= limit ? count : throw new InvalidDataException(outOfRange);
        }

        public string ReadText() => Encoding.UTF8.GetString(reader.ReadSized(MaxTextBytes, "字符串长度非法"));

        public byte[] ReadBlock() => reader.ReadSized(MapPackageCodec.MaxPayloadBytes, "对象扩展数据长度非法");

        byte[] ReadSized(int limit, string outOfRange)
        {
            int length = reader.ReadCount(limit, outOfRange);
            return length <= reader.BytesLeft ? reader.ReadBytes(length) : throw new EndOfStreamException();
        }
    }
}
