#include "services/ServicesTest.h"
#include "services/TimeSpanExtensions.h"
#include "services/state/LocalizationManager.h"

#include "engine/system/Clock.h"

namespace {

class TextsTest : public ServicesTest {};

TEST_F(TextsTest, TheTableIsReadByColumn) {
    WriteContent("texts.csv",
                 "KEY,SPANISH,ENGLISH\r\n"
                 "QUOTED,x,\"Hello, world\"\r\n"
                 "AT,x,a@b\n"
                 "BREAK,x,one<\\n>two\r"
                 "EMPTY,x,<\\blank>\n"
                 ",x,no key\n"
                 "SHORT,x\n"
                 "AT,x,again\n"
                 "PLACES,x,[$BLANK]Dear [$NAME] of [$OTHER] [$]\n");
    auto* texts = LocalizationManager::Instance();
    texts->AddReplacementVar("NAME", "[$BLANK]");
    EXPECT_EQ(texts->GetText("QUOTED"), "Hello, world");
    EXPECT_EQ(texts->GetText("AT"), "a,b");
    EXPECT_EQ(texts->GetText("BREAK"), "one\ntwo");
    EXPECT_EQ(texts->GetText("EMPTY"), "");
    EXPECT_EQ(texts->GetText("SHORT"), "SHORT");
    EXPECT_EQ(texts->GetText("PLACES"), "Dear [$BLANK] of [$OTHER] [$]");
    EXPECT_EQ(log.Errors(), 2) << "a short line and a key that stands twice";

    EXPECT_FALSE(texts->LoadLanguage(SystemLanguage::English));
    int told = 0;
    texts->OnLanguageChanged.Add(texts, [&told] { told++; });
    EXPECT_TRUE(texts->LoadLanguage("es"));
    EXPECT_EQ(texts->GetText("AT"), "x");
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(texts->LoadLanguage(SystemLanguage::German));
    EXPECT_EQ(texts->GetText("AT"), "AT");
}

TEST_F(TextsTest, TimersShowTheirTwoLargestParts) {
    using TimeSpanExtensions::TimerFormat;
    constexpr auto second = Engine::Clock::TicksPerSecond;
    const auto plain = [](std::int64_t seconds) { return TimeSpanExtensions::ToString(seconds * second); };
    const auto shortly = [](std::int64_t seconds) {
        return TimeSpanExtensions::ToString(seconds * second, TimerFormat::CountdownComponentsShort);
    };
    EXPECT_EQ(plain(-5), "00:00");
    EXPECT_EQ(plain(59), "00:59");
    EXPECT_EQ(plain(25 * 3600), "1d 01h");
    EXPECT_EQ(shortly(59), "00m 59s");
    EXPECT_EQ(shortly(2 * 3600 + 60), "02h 01m");
}

}  // namespace
