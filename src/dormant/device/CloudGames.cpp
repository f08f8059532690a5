/*
 * Connects the game-facing objects to the store's plugin: requests go out as plain calls, and
 * answers come back through callbacks, mostly as JSON that is turned into achievements, scores or
 * saved values. The objects created from an answer keep a pointer to the social object, through
 * which they report later. Saved games need a sign-in and two permissions before anything is sent,
 * and a failed save is tried once more. GpgsManager decides at construction whether the whole set
 * talks to a plugin or consists of dummies.
 */
#include "dormant/device/CloudGames.h"

#include "utils/BuildInfo.h"
#include "utils/CustomDebug.h"

namespace Gpgs {

REGISTER(ZQGPGSSettings)

std::string ToText(const NativeAchievement& one) {
    return Format("LNativeAchievement] id={}, name={}, description={}, ", one.id, one.name, one.description) +
           Format("xpValue={}, state={}, type={}, ", one.xpValue, one.state, one.type) +
           Format("lastUpdatedTimestamp={}, steps={}/{}, ", one.lastUpdatedTimestamp, one.currentSteps,
                  one.totalSteps) +
           Format("revealedImageUri={}, unlockedImageUri={}.", one.revealedImageUri, one.unlockedImageUri);
}
std::string ToText(const NativeScore& one) {
    return Format("[NativeScore] score={}, timestampMillis={}, displayScore={}, playerId={}, rank={}.",
                  one.score, one.timestampMillis, one.displayScore, one.playerId, one.rank);
}
std::string ToText(const NativeUserProfile& one) {
    return Format("[NativeUserProfile] id = {}, name = {}, displayName = {}, title = {}, ", one.id, one.name,
                  one.displayName, one.title) +
           Format("iconImageUri = {}, hiResImageUri = {}.", one.iconImageUri, one.hiResImageUri);
}

// ------------------------------------------------------------------------------------------------ the player

void LocalUserGpgs::Authenticate(const BoolCallback& done) {
    // The profile is requested after a successful sign-in. If it can't be read, `done` still
    // receives true, and the name and id keep their former values. The callback holds `this`, so
    // the object must exist until the plugin answers.
    plugin.Authenticate([this, done](bool isSignedIn) {
        const auto player =
            isSignedIn ? JsonConvert::DeserializeObject<NativeUserProfile>(plugin.GetCurrentPlayerJSON())
                       : std::nullopt;
        if (player) {
            userName = player->displayName;
            id = player->id;
        }
        done(isSignedIn);
    });
}

// ---------------------------------------------------------------------------------------------- achievements

AchievementGpgs::AchievementGpgs(const NativeAchievement& received, SocialGpgsDummy* owner)
    : state(received.state),
      type(received.type),
      currentSteps(received.currentSteps),
      totalSteps(received.totalSteps),
      owner(owner),
      id(received.id),
      title(received.name),
      achievedDescription(received.description),
      unachievedDescription(received.description),
      lastReportedDate(received.LastReportedDate()),
      points(received.xpValue) {
    // Without steps an achievement is either at 100 or at 0. With steps, 3 of 8 give 37.5; the
    // factor 100.0 avoids an integer division. A total of 0 would divide by zero, so the
    // percentage stays 0.
    if (!IsIncremental())
        percentCompleted = IsCompleted() ? 100 : 0;
    else if (totalSteps > 0)
        percentCompleted = 100.0 * currentSteps / totalSteps;
}

void AchievementGpgs::ReportProgress(const BoolCallback& done) const {
    if (IsIncremental()) throw std::logic_error("an achievement with steps can't report a percentage");
    // The owner decides what becomes of the percentage: SocialGpgs passes on an exact 100 as an
    // unlock, the dummy answers false.
    if (owner) return owner->ReportProgress(id, percentCompleted, done);
    CustomDebug::LogError("Can't report progress for achievement!");
    done(false);
}

void SocialGpgs::ReportProgress(const std::string& achievement, double percent, const BoolCallback& done) {
    // The plugin can only unlock, so any percentage other than exactly 100 is answered with false
    // and not sent.
    if (percent == 100) return plugin.UnlockAchievement(achievement, done);
    done(false);
}
void SocialGpgs::LoadAchievements(const Achievements& done) {
    // Without a receiver the answer would be of no use, so the plugin isn't asked at all.
    if (!done) return;
    plugin.LoadAchievements([this, done](const std::string& json) {
        std::vector<AchievementGpgs> achievements;
        // Unreadable JSON counts as an empty list, so `done` is called in that case, too, but
        // can't tell it from a player without achievements.
        for (const NativeAchievement& one :
             JsonConvert::DeserializeObject<std::vector<NativeAchievement>>(json).value_or(
                 std::vector<NativeAchievement>()))
            achievements.emplace_back(one, this);
        done(achievements);
    });
}

// ---------------------------------------------------------------------------------------------- leaderboards

LeaderboardGpgs SocialGpgsDummy::CreateLeaderboard() {
    // The id stays empty here, so set it before loading scores. Type and time scope are copied, so
    // later changes to the configuration don't reach this board.
    LeaderboardGpgs board;
    board.owner = this;
    board.LeaderboardType = LeaderboardConfiguration.leaderboardType;
    board.timeScope = LeaderboardConfiguration.timeScope;
    return board;
}
void SocialGpgsDummy::LoadScores(const std::string& board, const Scores& done) {
    // Goes to the virtual overload, so with SocialGpgs this asks the plugin and with the dummy it
    // gives an empty list.
    LoadScores(board, LeaderboardConfiguration.leaderboardType, LeaderboardConfiguration.timeScope,
               LeaderboardConfiguration.rowCount, done);
}

void SocialGpgs::LoadScores(const std::string& board, LeaderboardType type, int timeScope, int rowCount,
                            const Scores& done) {
    if (!done) return;
    // Scopes 0 and 1 become Daily and Weekly. Other numbers, such as 2, 7 or -1, mean AllTime, so
    // no value outside the enum reaches the plugin.
    const LeaderboardTimeSpan span =
        timeScope == 0 || timeScope == 1 ? LeaderboardTimeSpan(timeScope) : LeaderboardTimeSpan::AllTime;
    plugin.LoadScores(board, type, span, rowCount, [this, board, type, done](const std::string& json) {
        std::vector<NativeScore> received;
        // For CurrentPlayer the plugin sends a single score object, otherwise an array. Both end
        // up in one list, which stays empty if the JSON can't be read.
        if (type != LeaderboardType::CurrentPlayer)
            received = JsonConvert::DeserializeObject<std::vector<NativeScore>>(json).value_or(received);
        else if (const auto own = JsonConvert::DeserializeObject<NativeScore>(json))
            received = {*own};
        std::vector<ScoreGpgs> scores;
        for (const NativeScore& one : received)
            scores.push_back(
                {this, board, one.score, one.Date(), one.displayScore, one.playerId, int(one.rank)});
        done(scores);
    });
}

void ScoreGpgs::ReportScore(const BoolCallback& done) const {
    if (owner) return owner->ReportScore(value, leaderboardID, done);
    CustomDebug::LogError("Can't report score!!!");
    done(false);
}

void LeaderboardGpgs::LoadScores(const BoolCallback& done) {
    if (!owner) {
        CustomDebug::LogError("Error: can't load scores!");
        return done(false);
    }
    loading = true;
    owner->LoadScores(id, Gpgs::LeaderboardType::CurrentPlayer, timeScope, -1,
                      [this, done](const auto& received) {
                          // An empty answer keeps the scores of an earlier load.
                          if (!received.empty()) scores = received;
                          // For the other board types a second request follows. `loading` stays
                          // true until that one is answered, and `done` is handed on to it, so it
                          // isn't called twice.
                          if (!received.empty() && LeaderboardType != Gpgs::LeaderboardType::CurrentPlayer)
                              return LoadLocalUserScore(done);
                          loading = false;
                          done(!received.empty());
                      });
}
void LeaderboardGpgs::LoadLocalUserScore(const BoolCallback& done) {
    if (!owner) {
        CustomDebug::LogError("Error: can't load local user scores!");
        return done(false);
    }
    loading = true;
    owner->LoadScores(id, Gpgs::LeaderboardType::CurrentPlayer, timeScope, -1,
                      [this, done](const auto& received) {
                          loading = false;
                          // Succeeds only if the board already has scores: called on its own
                          // before LoadScores, this reports false and leaves localUserScore as it
                          // was.
                          const bool isThere = !scores.empty() && !received.empty();
                          if (isThere) localUserScore = received.front();
                          done(isThere);
                      });
}

// ----------------------------------------------------------------------------------------------- saved games

void SavedGamesGpgsDummy::DeleteKey(const std::string& key) {
    // Saving is a request to the service, so it is skipped if the key didn't exist.
    if (gameProgress.erase(key) > 0) Save();
}
void SavedGamesGpgsDummy::DeleteAll() {
    if (gameProgress.empty()) return;
    gameProgress.clear();
    Save();
}

bool SavedGamesGpgs::IsAuthenticated() {
    // Being signed in isn't enough: both permissions are asked for anew at each call, so one that
    // is withdrawn later stops saving and loading.
    return isInitialized && social.HasPermission(GooglePermission::DriveAppFolder) &&
           social.HasPermission(GooglePermission::GamesLite);
}

void SavedGamesGpgs::Initialize() {
    if (isInitialized) return;
    plugin.InitSavedGames();
    if (!user.IsAuthenticated()) {
        CustomDebug::Log("Try authenticate for initialize SavedGamesGpgs");
        // Signing in is answered later, so the rest of the work is done by a second call of
        // Initialize, which gets past the first line because isInitialized is still false. The
        // second look at IsAuthenticated prevents an endless round of sign-ins if the plugin
        // reports success but the user still counts as signed out.
        return user.Authenticate([this](bool isSignedIn) {
            if (isSignedIn && user.IsAuthenticated()) Initialize();
        });
    }
    CustomDebug::Log("SavedGamesGpgs initialized.");
    isInitialized = true;
    // These stay with the plugin and hold `this`, so it may call them only while this object
    // exists.
    plugin.SetCallbacks([this](bool isSaved) { HandleSaved(isSaved); },
                        [this](const std::string& json) { HandleLoaded(json); });
}

void SavedGamesGpgs::Save() {
    // Sends the whole tree, not just the changed keys. Without authentication nothing is sent and
    // OnProgressSaved isn't raised; the values remain in memory.
    if (IsAuthenticated()) plugin.SaveGameProgress(JsonConvert::WriteTree(gameProgress));
}
void SavedGamesGpgs::LoadGameProgress() {
    if (IsAuthenticated()) plugin.LoadGameProgress();
}
void SavedGamesGpgs::DeleteGameProgress() {
    if (IsAuthenticated()) plugin.DeleteGameProgress();
}

// After a failure, saves once more. If that fails, too, the values stay in memory until the next save.
void SavedGamesGpgs::HandleSaved(bool isSaved) {
    CustomDebug::LogFormat("Gpgs: game progress saved {}", isSaved ? "True" : "False");
    // The first failure sets isSecondTry and saves again without telling listeners. A second
    // failure finds it set, clears it and reports false. A success clears it as well, so the next
    // failure gets its own second try.
    const bool wasSecondTry = std::exchange(isSecondTry, !isSaved && !isSecondTry);
    if (!isSaved && !wasSecondTry) return Save();
    OnProgressSaved(isSaved);
}

void SavedGamesGpgs::HandleLoaded(const std::string& json) {
    // Replaces the values in memory, including changes that haven't been saved yet.
    gameProgress = JsonConvert::ReadTree(json);
    isLoaded = gameProgress.is_object();
    // Set, HasKey and DeleteKey rely on an object, so damaged data leave an empty one, and
    // listeners receive false.
    if (!isLoaded) gameProgress = Json::object();
    OnProgressLoad(isLoaded);
}

// ---------------------------------------------------------------------------------------- service or dummies

bool ZQGPGSSettings::IsGpgsEnabled() const {
    // The setting alone doesn't suffice: a build for another store reports false even with it
    // switched on.
    return isGpgsEnabled && PlatformInfo::AndroidTarget() == AndroidTarget::GooglePlay;
}
bool GpgsManager::IsGpgsAvailable() {
    return ZQGPGSSettings::DoesInstanceExist() && ZQGPGSSettings::Instance()->IsGpgsEnabled();
}
GpgsManager& GpgsManager::Instance() {
    static GpgsManager instance;
    return instance;
}
GpgsManager::GpgsManager(std::unique_ptr<GpgsPlugin> newPlugin) : plugin(std::move(newPlugin)) {
    if (!plugin) {
        user = std::make_unique<LocalUserGpgsDummy>();
        social = std::make_unique<SocialGpgsDummy>();
        savedGames = std::make_unique<SavedGamesGpgsDummy>();
        return;
    }
    const std::string client =
        ZQGPGSSettings::DoesInstanceExist() ? ZQGPGSSettings::Instance()->webClientId : "";
    // The saved games keep references to the social object and the user, so these two must be
    // created first.
    user = std::make_unique<LocalUserGpgs>(*plugin);
    social = std::make_unique<SocialGpgs>(*plugin, client);
    savedGames = std::make_unique<SavedGamesGpgs>(*plugin, *social, *user);
}

}  // namespace Gpgs
