/*
 * Checks formatting, parsing, case changes, encryption, Base64, the clock and random numbers
 * against literal results, so that a platform or library that behaves differently shows up as a
 * failed comparison. The clock and the random generator are shared state: the clock test sets the
 * time and hands it back to the system, and the random test seeds before it compares sequences.
 * Parsers and decoders answer bad input with an empty optional, while the formatter gives back its
 * pattern and logs an error.
 */
#include "engine/system/Format.h"

#include <limits>

#include <gtest/gtest.h>

#include "engine/system/Clock.h"
#include "engine/system/Crypto.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"

using namespace Engine;
using namespace std::string_literals;

TEST(Format, WritesNumbersTheSameEverywhere) {
    // Exact halves go to the even neighbour: 2.25 with one decimal gives 2.2, 0.5 gives 0 and 1.5
    // gives 2. A minus sign isn't counted among the padded digits, so -5 as d3 is -005, and it is
    // dropped when the rounded result is zero, as with -0.4.
    const std::pair<std::string, const char*> table[] = {
        {Format("{1} of {0}", 3, "two"), "two of 3"},
        {Format("Level_{0:0000}", 7), "Level_0007"},
        {Format("{0:d2}:{1:D2}", 5, 123), "05:123"},
        {Format("{0:d3}", -5), "-005"},
        {Format("{0:P0} {1:P0}", 0.5f, 1), "50% 100%"},
        {Format("{0:N0} {1:N0} {2:N1}", 1234567, 999, -1234.56), "1,234,567 999 -1,234.6"},
        {Format("{0:F1} {1:0.0} {2:00.00}", 2.25, 3, 1.5f), "2.2 3.0 01.50"},
        {Format("{0:F0} {1:F0} {2:F0}", 0.5, 1.5, -0.4), "0 2 0"},
        {Format("{0} {1} {2}", 0.1f, 0.1, 100000.f), "0.1 0.1 100000"},
        {Format("{0} {1}", 1e20, 3.0), "1e+20 3"},
        {Format("{0} {1}", true, false), "True False"},
        {Format("{0} {1}", std::numeric_limits<std::int64_t>::min(), 'a' == 'b'), "-9223372036854775808 False"},
        {Format("{{0}} {0}", 1), "{0} 1"},
    };
    for (const auto& [text, expected] : table) EXPECT_EQ(text, expected);
}

TEST(Format, ABrokenTextStaysReadable) {
    for (const char* pattern : {"{1}", "{", "{x}", "{0:Q}", "{0:D999999999}", "{-1}", "{0:0.0.0}"}) {
        // A new capture for each pattern, so that the count below belongs to that pattern alone:
        // one error, not one for each faulty part.
        Log::Capture log;
        EXPECT_EQ(Format(pattern, 5), pattern);
        EXPECT_EQ(log.Errors(), 1) << pattern;
    }
}

TEST(Format, ParsesWholeNumbersOnly) {
    EXPECT_EQ(ParseInt(" +12\r\n"), 12);
    EXPECT_EQ(ParseInt("-2147483648"), std::numeric_limits<int>::min());
    EXPECT_EQ(ParseInt64("638000000000000000"), 638000000000000000);
    EXPECT_EQ(ParseFloat("-1.5e2"), -150.f);
    EXPECT_EQ(ParseBool("TRUE"), true);
    // White space around a number and one sign are accepted, but the whole text must be used up.
    // 2147483648 is one more than an int holds and has to fail instead of wrapping round.
    for (const char* text : {"", " ", "1x", "1 2", "1.0", "2147483648", "0x10", "+-1", "--1"})
        EXPECT_FALSE(ParseInt(text)) << text;
    for (const char* text : {"", "1,5", "1.5.1", "nan", "inf", "1e999"}) EXPECT_FALSE(ParseFloat(text)) << text;
}

TEST(Format, ChangesTheCaseOfAnyAlphabet) {
    // ß stays because its capital form is two letters, and 花 has no case.
    EXPECT_EQ(ToUpper("odalie, é ü ñ ж σ ß 花"), "ODALIE, É Ü Ñ Ж Σ ß 花");
    EXPECT_EQ(ToLower("ÀÉÎ Ω"), "àéî ω");
    // Bytes that aren't valid UTF-8, here a lone FF and a C3 without its second byte, pass through
    // unchanged while the letters around them still change.
    EXPECT_EQ(ToUpper("a\xFFz\xC3"), "A\xFFZ\xC3");
}

TEST(Crypto, KnownVectors) {
    // The first block of the example that the standard for block cipher modes gives.
    const std::string key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c";
    // The vector begins with a zero byte, so it needs the s suffix: from a plain literal the
    // string would end before its first byte. The escapes are octal, which makes \17 the byte 15.
    const std::string vector = "\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16\17"s;
    const std::string plain = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
    const std::string secret = Crypto::EncryptAes(plain, key, vector);
    // A text that fills its block of 16 bytes gets a whole further block of padding, hence 32. The
    // cuts below rely on this size.
    ASSERT_EQ(secret.size(), 32u);
    EXPECT_EQ(Crypto::ToHex(secret.substr(0, 16)), "766e1d2344cee6c9f973e46b917fd80f");
    EXPECT_EQ(Crypto::DecryptAes(secret, key, vector), plain);
    // Without the second block the padding is gone, so the result is empty although the first
    // block itself could be decrypted. The next cut, 31 bytes, isn't a whole number of blocks.
    EXPECT_EQ(Crypto::DecryptAes(secret.substr(0, 16), key, vector), std::nullopt);
    EXPECT_EQ(Crypto::DecryptAes(secret.substr(0, 31), key, vector), std::nullopt);
    EXPECT_EQ(Crypto::DecryptAes("", key, vector), std::nullopt);
    EXPECT_EQ(Crypto::Crc32("123456789"), 0xCBF43926u);
}

TEST(Crypto, Base64IsStrict) {
    for (const char* plain : {"", "f", "fo", "foo", "\xFF\xFE\xFD\xFC"}) {
        EXPECT_EQ(Crypto::FromBase64(Crypto::ToBase64(plain)), plain);
    }
    EXPECT_EQ(Crypto::ToBase64("fo"), "Zm8=");
    for (const char* text : {"Zm8", "Zm8=\n", " Zm8", "Z===", "Zm=8", "Zm8-", "===="}) {
        EXPECT_EQ(Crypto::FromBase64(text), std::nullopt) << text;
    }
}

TEST(Clock, KnowsTheCalendar) {
    const std::int64_t leapDay = Clock::ToTicks({2024, 2, 29, 18, 30, 5, 250});
    EXPECT_EQ(leapDay, 638448282052500000);
    EXPECT_EQ(Clock::ToText(leapDay), "2024-02-29T18:30:05");
    EXPECT_EQ(Clock::ToDate(leapDay).millisecond, 250);
    // The offset is two hours in ticks, while Advance takes seconds: 18:30:05 plus 60 seconds is
    // 18:31:05, and 20:31:05 in local time.
    Clock::Set(leapDay, 2 * 3600 * Clock::TicksPerSecond);
    Clock::Advance(60);
    EXPECT_EQ(Clock::ToText(Clock::Local()), "2024-02-29T20:31:05");
    // The clock is global, so a time left set here would carry over into whatever runs later in
    // the same process.
    Clock::FollowSystem();
    EXPECT_GT(Clock::Utc(), leapDay);
}

TEST(Random, IsTheSameOnEveryMachine) {
    // Plays twelve draws from a fixed seed. Cosmetic draws and new identifiers in between must
    // leave the game's own sequence alone, or an effect on the screen would change the outcome of
    // a game.
    const auto play = [](int cosmetic) {
        Random::Seed(42);
        std::string game;
        for (int i = 0; i < 12; ++i) {
            game += ToText(Random::Int(0, 10));
            for (int j = 0; j < cosmetic; ++j) Random::Cosmetic().Float();
            if (cosmetic) Random::Guid();
        }
        return game;
    };
    EXPECT_EQ(play(0), play(3));
    EXPECT_EQ(play(0), "036997787562");

    int seen[5] = {};
    // The upper bound is excluded, so the values are -2 to 2 and the indices 0 to 4. A returned 3
    // would write past the end of the array.
    for (int i = 0; i < 1000; ++i) ++seen[Random::Int(-2, 3) + 2];
    for (const int count : seen) EXPECT_NEAR(count, 200, 60);
    EXPECT_EQ(Random::Int(7, 7), 7);
    for (int i = 0; i < 100; ++i) {
        // The span of this range doesn't fit an int, so a width computed in int would overflow.
        const int all = Random::Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
        EXPECT_LT(all, std::numeric_limits<int>::max());
    }
    EXPECT_EQ(Random::Guid().size(), 36u);
    EXPECT_NE(Random::Guid(), Random::Guid());
}
