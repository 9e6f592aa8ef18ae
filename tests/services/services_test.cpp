/*
 * Tests the small building blocks under the services: JSON text, hashes, stored secrets, web
 * addresses and network packets. For those that read outside input, the tests cover what must be
 * accepted as well as near misses that must be refused. Parsers and the packet decoder answer bad
 * input with an empty result, while the storage throws. The storage tests write real files in the
 * data folder and reset the process at their end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "services/backend/packet.h"
#include "services/crypto.h"
#include "services/json.h"
#include "services/protected_storage.h"
#include "services/web_address.h"

namespace services {
namespace {

TEST(Json, WritesBackWhatItReadWithNumbersAsWritten) {
    // The text must come back byte for byte, so "0.10" keeps its last zero, "-0" its sign, and "z"
    // its place before "a".
    const std::string text = R"({"z":[0.10,-0,1e3,12345678901234567890],"a":{"":null},"t":"é\n\"\u0001","b":false})";
    EXPECT_EQ(Json::Parse(text)->ToText(), text);
    EXPECT_EQ(Json::Parse(R"( "\ud83d\ude00\u00e9\/" )")->AsString(), "😀é/");
    // The number is above 9223372036854775807, the largest a signed 64-bit integer holds, so it is
    // kept as text but doesn't count as an integer.
    EXPECT_FALSE(Json::Parse("12345678901234567890")->IsInt());
    // 1.5 is no integer, so the caller's fallback of 7 is returned instead of a rounded value.
    EXPECT_EQ(Json::Parse("1.5")->AsInt(7), 7);
    EXPECT_EQ(Json("a\xff").ToText(), "\"a\uFFFD\"");
}

TEST(Json, RefusesWhatIsNotStrictlyJson) {
    // Besides broken syntax, the list has lone halves of surrogate pairs, the overlong UTF-8 form
    // of the zero character, a surrogate written in UTF-8, and a name used twice.
    for (const char* text : {"",
                             "{",
                             "[1,]",
                             "{\"a\":1,}",
                             "{a:1}",
                             "01",
                             "1.",
                             "-",
                             "+1",
                             "NaN",
                             "1 2",
                             "'a'",
                             "\"\n\"",
                             "\"\\x\"",
                             "\"\\u12\"",
                             "\"\\ud800\"",
                             "\"\\udc00\"",
                             "\"\xc0\x80\"",
                             "\"\xed\xa0\x80\"",
                             "{\"a\":1,\"a\":2}",
                             "[1]//"}) {
        EXPECT_FALSE(Json::Parse(text)) << text;
    }
    // An array in an array is depth 2; 32 levels are the most that is read.
    const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    EXPECT_TRUE(Json::Parse(nested(32)));
    EXPECT_FALSE(Json::Parse(nested(33)));
}

TEST(Crypto, AgreesWithThePublishedExamples) {
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(HmacSha256("Jefe", "what do ya want for nothing?")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_NE(RandomBytes(16), RandomBytes(16));
    EXPECT_TRUE(SecretsEqual("", ""));
    // One text is the start of the other, so comparing only the shared length would call them
    // equal.
    EXPECT_FALSE(SecretsEqual("secret", "secret2"));
}

TEST(ProtectedStorage, KeepsEachServersSecretsApartAndForTheOwnerOnly) {
    namespace fs = std::filesystem;
    const fs::path folder = engine::DataFolder::Path();
    ProtectedStorage home(folder, "https://home/");
    home.Set("password", "one");
    home.Set("token", "two");
    home.Delete("token");
    // Uses the same folder and the same name, and must not replace the password of the first
    // server.
    ProtectedStorage(folder, "https://elsewhere/").Set("password", "three");

    // A second object has to read the file, which shows that the values were written and not only
    // held in memory.
    const ProtectedStorage nextRun(folder, "https://home/");
    EXPECT_EQ(nextRun.Get("password"), "one");
    EXPECT_FALSE(nextRun.Get("token"));
    EXPECT_EQ(fs::status(home.File()).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    engine::ResetProcess();
}

TEST(ProtectedStorage, ADamagedFileIsNamedAndLeftAsItIs) {
    const std::filesystem::path folder = engine::DataFolder::Path();
    const std::filesystem::path file = ProtectedStorage(folder, "https://home/").File();
    // An empty file, one cut off inside a string, and one that is sound JSON but no object.
    for (const char* damaged : {"", R"({"password": "on)", "[]"}) {
        engine::WriteFileSafely(file, damaged);
        // The storage is built inside the lambda, so the error counts whether building or setting
        // throws it.
        EXPECT_THAT([&] { ProtectedStorage(folder, "https://home/").Set("token", "two"); },
                    testing::ThrowsMessage<engine::Error>(testing::StartsWith(file.string() + " is damaged")));
        // Nothing may be written over the damaged file, as its owner may still want to rescue it.
        EXPECT_EQ(engine::ReadFile(file), damaged);
    }
    engine::ResetProcess();
}

TEST(WebAddress, OnlyThisMachineIsLoopback) {
    for (const char* text : {"localhost", "127.0.0.1:80", "HTTP://127.9.9.9/a", "[::1]:7"}) {
        EXPECT_TRUE(WebAddress::Parse(text)->IsLoopback()) << text;
    }
    // Names that merely begin like a local one belong to somebody else.
    for (const char* text : {"127.0.0.1.example.org", "localhost.example.org", "10.0.0.1", "[::2]"}) {
        EXPECT_FALSE(WebAddress::Parse(text)->IsLoopback()) << text;
    }
    for (const char* text : {"", "localhost@example.org", "a:65536", "a:b", "a b", "::1"}) {
        EXPECT_FALSE(WebAddress::Parse(text)) << text;
    }
}

TEST(Packet, ArrivesAsItLeftAndNotWhenItIsCut) {
    Packet sent{.opCode = 1001, .sender = 2, .receivers = {0, 1}, .delivery = Delivery::UnreliableSequenced};
    sent.data.SetInt(1, -5);
    sent.data.SetFloat(2, 0.25f);
    sent.data.SetText(7, "em");
    const std::string wire = sent.Encode();
    const Packet got = Packet::Decode(wire).value();
    EXPECT_EQ(got.data.Values(), sent.data.Values());
    EXPECT_EQ(std::tie(got.opCode, got.sender, got.receivers, got.delivery),
              std::tie(sent.opCode, sent.sender, sent.receivers, sent.delivery));
    // A single missing byte must give nothing at all, not a packet with fewer values.
    EXPECT_FALSE(Packet::Decode(wire.substr(0, wire.size() - 1)));
}

}  // namespace
}  // namespace services
