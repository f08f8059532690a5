// The player's statistics: a new profile, the limits of coins, and clocks that the player has changed.

#include "engine/host/Http.h"
#include "flow/WholeGame.h"
#include "game/characters/CharacterAccessType.h"
#include "game/characters/CharacterNameType.h"
#include "meta/StatisticsManager.h"
#include "services/device/ServerTime.h"

namespace {

// Starts the whole game for each test, fetches the statistics manager, and checks how the player's
// profile answers odd input: unknown fighters, coin totals at the edge of int, and clocks that
// jump. The tests call the manager directly and move time with Pass and the clock command. They
// read the outcome back through its getters, its coin event, the stored preferences or the event
// log. The manager exists once the game has run for a moment, so SetUp fetches it after Begin and
// Pass.
class Statistics : public WholeGame {
protected:
    void SetUp() override {
        Begin();
        Pass(0.5);  // the managers exist, but no match has begun
        profile = StatisticsManager::Instance();
    }
    void TearDown() override { profile = nullptr; }
    Ref<StatisticsManager> profile;
};

TEST_F(Statistics, NewProfile) {
    EXPECT_EQ(profile->Coins(), 300);
    EXPECT_EQ(profile->UnlockCharactersCount(), 1);
    EXPECT_EQ(profile->LastSelectedCharacterAccessType(), -1);
    EXPECT_EQ(profile->LastCharacterNameType(), CharacterNameType::RobinHood);
    profile->SetLastCharacterNameType(CharacterNameType(9999));
    EXPECT_EQ(profile->LastCharacterNameType(), CharacterNameType::RobinHood)
        << "unknown fighters are replaced";
    // An unknown hired fighter is dropped from the list, while the unknown last fighter above is
    // replaced by the default one.
    profile->SetHiredFighters({{CharacterAccessType::Paid, CharacterNameType(9999)}});
    EXPECT_TRUE(profile->HiredFighters().IsEmpty());
    EXPECT_EQ(profile->DaysSinceLastFirstWin(), 2);
    profile->SetLastFirstDailyWin(DateTime::Now() + TimeSpan::FromDays(400));
    EXPECT_GT(profile->DaysSinceLastFirstWin(), 1) << "a date in the future counts as past";
    EXPECT_TRUE(profile->IsNewUser());
    profile->SetIsNewUser(false);
    EXPECT_TRUE(profile->IsNewUser()) << "only the first SetIsNewUser counts";
}

TEST_F(Statistics, MoneyStaysWithinItsLimits) {
    std::vector<int> balances;
    StatisticsManager::OnCoinsChanged.Connect(profile, [&](int coins) { balances.push_back(coins); });
    profile->AddCoins(14);
    profile->AddCoins(4);
    profile->DecreaseCoins(1000, "test", "test");
    profile->AddCoins(std::numeric_limits<int>::max());
    profile->AddCoins(100);
    const int most = std::numeric_limits<int>::max();
    // From 300 coins, adding 14 gives 310, as amounts count in steps of 5. Adding 4 changes
    // nothing and so raises no event. The price of 1000 stops at 0 instead of going negative.
    // Adding 2147483647 gives 2147483645, and 100 more stop at the maximum instead of overflowing.
    EXPECT_THAT(balances, testing::ElementsAre(310, 0, most / 5 * 5, most));
    EXPECT_EQ(profile->SpentCoins(), 1000) << "the full price counts as spent";
    EXPECT_EQ(profile->CoinsIncome(), most);
}

TEST_F(Statistics, TimePlayedNeverShrinks) {
    Do("clock 2026-03-05T10:00:00");
    Pass(60);
    const TimeSpan played = profile->TotalGameTime();
    EXPECT_GE(played.TotalSeconds(), 60);
    // The pause comes before the clock jumps four days back, so the running session must read zero
    // and not a negative time.
    profile->OnAppPause(true);
    Do("clock 2026-03-01T10:00:00");
    Pass(60);  // in the background
    EXPECT_EQ(profile->GameTime().TotalSeconds(), 0);
    // A second pause without a resume in between must neither add the minute in the background nor
    // subtract the four days.
    profile->OnAppPause(true);
    EXPECT_EQ(profile->TotalGameTime().TotalSeconds(), played.TotalSeconds());
}

TEST_F(Statistics, AClockThatRunsAheadIsNoticed) {
    std::vector<TimeState> states;
    const auto ask = [&] {
        profile->TryCheckServerTime([&](TimeSpan, TimeState state) { states.push_back(state); });
    };
    ask();
    EXPECT_THAT(states, testing::ElementsAre(TimeState::None)) << "without a server, the state is unknown";

    TimeSpan ahead;
    Http::SetFakeServer([&](const HttpRequest&) {
        // A positive value of ahead makes the server's time earlier than the device's, so the
        // device seems to run ahead. The lambda refers to the variable, so each round below
        // changes the answer.
        const DateTime server = DateTime::UtcNow() - ahead;
        return HttpResponse{200, false, "", {}, server.ToText("\"yyyy-MM-ddTHH:mm:ss.fffZ\"")};
    });
    ServerSettings::Instance()->gameServer = "https://127.0.0.1";
    // The tolerance lies between 4.9 and 5.1 minutes and applies to one direction: a clock that is
    // 1000 minutes behind still counts as normal.
    for (const double minutes : {4.9, 5.1, -1000.0}) {
        states.clear();
        ahead = TimeSpan::FromMinutes(minutes);
        ask();
        // Both callers must get an answer, which is why two states are expected after one wait.
        ask();  // while the first request is running
        Pass(0.1);
        const TimeState state = minutes > 5 ? TimeState::Cheated : TimeState::Normal;
        EXPECT_THAT(states, testing::ElementsAre(state, state)) << minutes;
    }
    EXPECT_TRUE(profile->IsTimeWalid());
    ServerSettings::Instance()->gameServer = "";
    // The fake server refers to the local variable ahead, so it has to go before the test returns.
    Http::SetFakeServer(nullptr);
}

TEST_F(Statistics, TheDailyMatchCountStartsAgainOnAnotherDay) {
    Do("clock 2026-03-05T10:00:00");
    for (int i = 0; i < 3; ++i) profile->SetCountMatchesInDay(profile->CountMatchesInDay() + 1);
    EXPECT_EQ(profile->CountMatchesInDay(), 3);
    // The second date has the same day of the month as the first, so comparing day numbers alone
    // would miss the change and count 2.
    for (const char* otherDay : {"2026-03-06T00:10:00", "2026-04-06T10:00:00"}) {
        Do(std::string("clock ") + otherDay);
        profile->SetCountMatchesInDay(profile->CountMatchesInDay() + 1);
        EXPECT_EQ(profile->CountMatchesInDay(), 1) << otherDay;
    }
}

TEST_F(Statistics, EventsAreFollowedByThePlayersProperties) {
    auto countLogged = [&](const std::string& text) {
        std::ifstream log(Profile() + "/events.log");
        int lines = 0;
        for (std::string line; std::getline(log, line);) lines += line.find(text) != std::string::npos;
        return lines;
    };
    const int before = countLogged(R"("property":"coins_balance","value":"905")");
    profile->SetCoins(905);
    // This call must not write the player's properties, so the count stays as it was.
    profile->SendAdjustGdAnalytics("anything");
    EXPECT_EQ(countLogged(R"("property":"coins_balance","value":"905")"), before);
    for (int i = 0; i < 2; ++i) profile->SendFirebaseGdAnalytics("anything");
    EXPECT_EQ(countLogged(R"("property":"coins_balance","value":"905")"), before + 1)
        << "properties are sent only when they change";
}

TEST_F(Statistics, TheRouletteStartsAgainAfterADay) {
    Do("clock 2026-03-05T10:00:00");
    profile->SetLastRoulettePlayedDay(DateTime::Now() + TimeSpan::FromDays(1));
    const DateTime last = profile->LastRoulettePlayedDay();
    CustomPlayerPrefs::SetString("roulette_played_characters", "[3]");
    profile->SetLastRoulettePlayedDay(last + TimeSpan::FromDays(0.9));
    EXPECT_EQ(CustomPlayerPrefs::GetString("roulette_played_characters"), "[3]");
    // This is only 0.1 days after the previous call, yet it clears the list: what matters is the
    // full day since last.
    profile->SetLastRoulettePlayedDay(last + TimeSpan::FromDays(1));
    EXPECT_EQ(CustomPlayerPrefs::GetString("roulette_played_characters"), "[]");
}

}  // namespace
