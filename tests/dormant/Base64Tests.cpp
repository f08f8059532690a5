/*
 * Checks Base64 encoding to a stream and decoding from it, first with the writer and reader and
 * then with the stream class that wraps one direction at a time. Bytes are gathered in groups of
 * three, so the end of a writer's life matters: only then is an incomplete last group certain to
 * be written.
 */
#include "dormant/Base64.h"

#include <gmock/gmock.h>

#include <sstream>

static std::string Encoded(std::string_view text) {
    std::ostringstream stream;
    Base64Writer writer(stream);
    for (char letter : text) writer.Write(std::uint8_t(letter));
    // The last one or two bytes wait for a full group, so the text is complete only after Dispose.
    writer.Dispose();
    return stream.str();
}

static std::string Decoded(const std::string& text) {
    std::istringstream stream(text);
    Base64Reader reader(stream);
    std::string bytes;
    // The result is an int so that the byte 255 stays different from the negative value at the end
    // of the stream.
    for (int byte; (byte = reader.ReadByte()) >= 0;) bytes += char(byte);
    return bytes;
}

TEST(Base64, WritesAndReads) {
    // Lengths of one to four bytes give two, one, no and again two padding signs. The last case
    // has bytes above 127 and needs the sign '/': its six-bit groups are 63, 63, 59 and 61.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},        {"A", "QQ=="},        {"AB", "QUI="},
        {"abc", "YWJj"}, {"abcd", "YWJjZA=="}, {"\xff\xfe\xfd", "//79"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Encoded(bytes), text);
        EXPECT_EQ(Decoded(text), bytes);
    }
}

TEST(Base64, AFlushInBetweenLeavesNoTrace) {
    std::ostringstream stream;
    {
        Base64Writer writer(stream);
        writer.Write('A');
        writer.Flush();
        EXPECT_EQ(stream.str(), "QQ==");
        // The padded group is already in the stream, so the writer goes back and overwrites it:
        // "QQ==" becomes "QUI=" with B and "QUJD" with C. D then starts a new group.
        writer.Write('B');
        writer.Flush();
        writer.Write('C');
        writer.Write('D');
    }
    EXPECT_EQ(stream.str(), "QUJDRA==");
}

TEST(Base64, RefusesDamagedTexts) {
    const std::pair<const char*, const char*> cases[] = {
        {"QUJ", "Unexpected end of stream."},          {"QUJDQ", "Unexpected end of stream."},
        {"QU\nJD", "Non-valid character in base64"},   {"QU-D", "Non-valid character in base64"},
        {"QQ==QQ==", "Non-valid character in base64"}, {"====", "Non-valid character in base64"},
        {"Q===", "Non-valid character in base64"},
    };
    for (const auto& [text, message] : cases) {
        // EXPECT_THROW would check only the type, but the two kinds of damage differ in their
        // message.
        try {
            Decoded(text);
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), message) << text;
        }
    }
}

TEST(Base64, StreamsHaveOneDirection) {
    std::stringstream text;
    {
        Base64Stream encoder(text, Base64StreamMode::Encode);
        encoder.WriteByte('A');
        EXPECT_FALSE(encoder.CanRead());
        EXPECT_THROW(encoder.ReadByte(), std::logic_error);
    }
    // The encoder was destroyed above, which wrote its last group. The string stream has its own
    // reading position, still at the start.
    Base64Stream decoder(text, Base64StreamMode::Decode);
    std::array<std::uint8_t, 4> bytes{};
    EXPECT_EQ(decoder.Read(bytes), 1);
    EXPECT_EQ(bytes[0], 'A');
    EXPECT_THROW(decoder.Flush(), std::logic_error);
}
