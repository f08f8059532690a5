/*
 * Declares the plugin interface and, for the player, the social features and the saved games, a
 * pair of classes each: a dummy that serves as the base class and a derived class that calls the
 * plugin. Callers work with the base types that GpgsManager hands out, so they needn't know which
 * of the two they have. The Native structs mirror the plugin's JSON, while AchievementGpgs,
 * ScoreGpgs and LeaderboardGpgs are what callers receive. Results arrive through callbacks, at
 * once from a dummy and possibly later from the plugin.
 */
#pragma once
// A store's game service: the player's account, achievements, leaderboards, and saved games. All calls go
// through a GpgsPlugin, which only a build for that store has. Other builds use the dummies.

#include <functional>
#include <memory>

#include "utils/AssetBackedSingleton.h"
#include "utils/JsonConvert.h"

namespace Gpgs {

// The numbers matter: SocialGpgs::LoadScores casts a plain time scope of 0 or 1 to
// LeaderboardTimeSpan, so reordering that enum would load the scores of another period.
ENUM(AchievementState, Unlocked = 0, Revealed = 1, Hidden = 2)
ENUM(AchievementType, Standart = 0, Incremental = 1)
ENUM(GooglePermission, Profile = 0, DriveAppFolder = 1, GamesLite = 2)
ENUM(LeaderboardTimeSpan, Daily = 0, Weekly = 1, AllTime = 2)
ENUM(LeaderboardType, CurrentPlayer = 0, Centered = 1, Top = 2)

struct LeaderboardConfiguration {
    Gpgs::LeaderboardType leaderboardType = LeaderboardType::CurrentPlayer;
    // Time scope 0 is Daily. CreateLeaderboard copies it over the board's own default of AllTime,
    // so a new board is daily unless this is changed first.
    int timeScope = 0, rowCount = 0;
};

// --- Data from the service, as JSON.
struct NativeAchievement {
    std::string id, name, description;
    std::int64_t xpValue = 0;
    AchievementState state = AchievementState::Unlocked;
    AchievementType type = AchievementType::Standart;
    // LastReportedDate drops the fraction of a second: 1999 becomes second 1.
    std::int64_t lastUpdatedTimestamp = 0;  // Unix time in milliseconds
    int currentSteps = 0, totalSteps = 0;
    std::string revealedImageUri, unlockedImageUri;
    RECORD(NativeAchievement, id, name, description, xpValue, state, type, lastUpdatedTimestamp, currentSteps,
           totalSteps, revealedImageUri, unlockedImageUri)
    DateTime LastReportedDate() const { return DateTime::FromUnixSeconds(lastUpdatedTimestamp / 1000); }
};
struct NativeScore {
    std::int64_t score = 0, timestampMillis = 0;
    std::string displayScore, playerId;
    // Narrowed to an int when it is copied into a ScoreGpgs.
    std::int64_t rank = 0;
    RECORD(NativeScore, score, timestampMillis, displayScore, playerId, rank)
    DateTime Date() const { return DateTime::FromUnixSeconds(timestampMillis / 1000); }
};
struct NativeUserProfile {
    std::string id, name, displayName, title, iconImageUri, hiResImageUri;
    RECORD(NativeUserProfile, id, name, displayName, title, iconImageUri, hiResImageUri)
};

std::string ToText(const NativeAchievement& achievement);  // for logs
std::string ToText(const NativeScore& score);
std::string ToText(const NativeUserProfile& player);

using BoolCallback = std::function<void(bool)>;
using JsonCallback = std::function<void(const std::string& json)>;

// The single gateway to the store's service. The other classes keep plain references to it, so it
// must outlive them. Requests with a `done` parameter are answered through it, whereas saved games
// use the two lasting callbacks from SetCallbacks.
class GpgsPlugin {
public:
    virtual ~GpgsPlugin() = default;
    virtual void Init(const std::string& webClientId) = 0;
    virtual void SignOut() = 0;
    virtual std::string GetServerAuthCode() = 0;
    virtual bool HasPermission(GooglePermission permission) = 0;
    virtual void RequestPermission(GooglePermission permission, const BoolCallback& done) = 0;
    virtual void UnlockAchievement(const std::string& id, const BoolCallback& done) = 0;
    // Expected to deliver an array of NativeAchievement.
    virtual void LoadAchievements(const JsonCallback& done) = 0;
    virtual void ShowAchievementsUI() = 0;
    virtual void ShowLeaderboardUI() = 0;
    virtual void SubmitScore(std::int64_t score, const std::string& board, const BoolCallback& done) = 0;
    // The JSON depends on the type: one NativeScore object for CurrentPlayer, an array of them for
    // Centered and Top.
    virtual void LoadScores(const std::string& board, LeaderboardType type, LeaderboardTimeSpan span,
                            int rowCount, const JsonCallback& done) = 0;

    virtual void Authenticate(const BoolCallback& done) = 0;
    virtual bool IsAuthenticated() = 0;
    virtual bool IsUnderage() = 0;
    // One NativeUserProfile object; LocalUserGpgs asks for it once the sign-in has succeeded.
    virtual std::string GetCurrentPlayerJSON() = 0;

    virtual void InitSavedGames() = 0;
    // Saving and loading have no callback of their own, so their results are lost unless this was
    // called before. SavedGamesGpgs does so at the end of its Initialize.
    virtual void SetCallbacks(const BoolCallback& saved, const JsonCallback& loaded) = 0;
    virtual void LoadGameProgress() = 0;
    virtual void SaveGameProgress(const std::string& json) = 0;
    virtual void DeleteGameProgress() = 0;
};

// --- The player. Without the service, the dummy is used.
class LocalUserGpgsDummy {
public:
    virtual ~LocalUserGpgsDummy() = default;
    // Empty until LocalUserGpgs has signed in and read the profile; in the dummy nothing fills
    // them.
    std::string userName, id;
    virtual bool IsAuthenticated() const { return false; }
    virtual bool IsUnderage() const { return false; }
    // Answers before it returns. The plugin may answer later, so callers shouldn't depend on
    // either order.
    virtual void Authenticate(const BoolCallback& done) { done(false); }
};
class LocalUserGpgs : public LocalUserGpgsDummy {
public:
    explicit LocalUserGpgs(GpgsPlugin& plugin) : plugin(plugin) {}
    bool IsAuthenticated() const override { return plugin.IsAuthenticated(); }
    bool IsUnderage() const override { return plugin.IsUnderage(); }
    void Authenticate(const BoolCallback& done) override;

private:
    GpgsPlugin& plugin;
};

// --- Achievements and leaderboards.
class SocialGpgsDummy;

// A snapshot of what the service sent: later progress doesn't change it, so load the achievements
// again to see it.
struct AchievementGpgs {
    AchievementGpgs() = default;
    AchievementGpgs(const NativeAchievement& received, SocialGpgsDummy* owner);
    void ReportProgress(const BoolCallback& done) const;
    bool IsIncremental() const { return type == AchievementType::Incremental; }
    bool IsHidden() const { return state == AchievementState::Hidden; }
    bool IsCompleted() const { return state == AchievementState::Unlocked; }

    // Differs on purpose from Unlocked, which IsCompleted would take for a finished achievement.
    AchievementState state = AchievementState::Revealed;
    AchievementType type = AchievementType::Standart;
    int currentSteps = 0, totalSteps = 0;
    // Not owned, and must outlive this object. It is null in a default-constructed achievement,
    // for which ReportProgress logs an error and answers false.
    SocialGpgsDummy* owner = nullptr;
    // The service sends a single description, which the constructor puts into both fields.
    std::string id, title, achievedDescription, unachievedDescription;
    double percentCompleted = 0;
    DateTime lastReportedDate;
    std::int64_t points = 0;
};

// SocialGpgs::LoadScores fills this struct by position, so the order of the fields must match the
// list there. A new field belongs at the end, or two fields of the same type could be swapped
// without an error.
struct ScoreGpgs {
    void ReportScore(const BoolCallback& done) const;
    SocialGpgsDummy* owner = nullptr;
    std::string leaderboardID;
    std::int64_t value = 0;
    DateTime date;
    std::string formattedValue, userID;
    int rank = 0;
};

// Loading works on the object itself: the callbacks write to its fields through `this`. Copying or
// moving it during a request leaves the result with the old object.
struct LeaderboardGpgs {
    void LoadScores(const BoolCallback& done);  // the object must exist until `done` is called
    void LoadLocalUserScore(const BoolCallback& done);
    SocialGpgsDummy* owner = nullptr;
    std::string id, title = "Default";
    int maxRange = 25, timeScope = int(LeaderboardTimeSpan::AllTime);
    // The field has the name of its type and hides it within this struct, which is why member
    // functions write Gpgs::LeaderboardType for the enum.
    Gpgs::LeaderboardType LeaderboardType = LeaderboardType::CurrentPlayer;
    // True from the start of a request until its last answer, which includes the player's own
    // score if that is loaded as well. It doesn't block a second request.
    bool loading = false;
    std::vector<ScoreGpgs> scores;
    // Keeps its earlier value if a later load finds nothing.
    std::optional<ScoreGpgs> localUserScore;
};

class SocialGpgsDummy {
public:
    using Achievements = std::function<void(const std::vector<AchievementGpgs>&)>;
    using Scores = std::function<void(const std::vector<ScoreGpgs>&)>;
    virtual ~SocialGpgsDummy() = default;
    // Read at the time of the call by the short LoadScores and by CreateLeaderboard, so set it
    // before using them.
    Gpgs::LeaderboardConfiguration LeaderboardConfiguration;

    virtual bool IsRequestedAuthCode() const { return false; }
    virtual void Activate() {}
    virtual void SignOut() {}
    virtual std::string GetServerAuthCode() { return ""; }
    virtual bool HasPermission(GooglePermission) { return false; }
    virtual void RequestPermission(GooglePermission, const BoolCallback& done) { done(false); }
    virtual void ShowAchievementsUI() {}
    virtual void ShowLeaderboardUI() {}
    virtual void ReportProgress(const std::string& /*achievement*/, double /*percent*/,
                                const BoolCallback& done) {
        done(false);
    }
    // An empty list is also what SocialGpgs delivers for unreadable JSON, so callers need no
    // special case for the dummy.
    virtual void LoadAchievements(const Achievements& done) { done({}); }
    virtual void ReportScore(std::int64_t, const std::string& /*board*/, const BoolCallback& done) {
        done(false);
    }
    virtual void LoadScores(const std::string& /*board*/, LeaderboardType, int /*timeScope*/,
                            int /*rowCount*/, const Scores& done) {
        done({});
    }
    void LoadScores(const std::string& board, const Scores& done);  // configured by LeaderboardConfiguration
    LeaderboardGpgs CreateLeaderboard();
};

// Doesn't own the plugin. Its override of LoadScores would hide the two-argument overload of the
// base class, so the using declaration below brings that back.
class SocialGpgs : public SocialGpgsDummy {
public:
    SocialGpgs(GpgsPlugin& plugin, std::string webClientId)
        : plugin(plugin), webClientId(std::move(webClientId)) {}
    using SocialGpgsDummy::LoadScores;
    bool IsRequestedAuthCode() const override { return !webClientId.empty(); }
    void Activate() override { plugin.Init(webClientId); }
    void SignOut() override { plugin.SignOut(); }
    std::string GetServerAuthCode() override {
        // Without a client id the plugin isn't asked, and the caller gets an empty code.
        return IsRequestedAuthCode() ? plugin.GetServerAuthCode() : "";
    }
    bool HasPermission(GooglePermission permission) override { return plugin.HasPermission(permission); }
    void RequestPermission(GooglePermission permission, const BoolCallback& done) override {
        plugin.RequestPermission(permission, done);
    }
    void ShowAchievementsUI() override { plugin.ShowAchievementsUI(); }
    void ShowLeaderboardUI() override { plugin.ShowLeaderboardUI(); }
    void ReportProgress(const std::string& achievement, double percent, const BoolCallback& done) override;
    void LoadAchievements(const Achievements& done) override;
    void ReportScore(std::int64_t score, const std::string& board, const BoolCallback& done) override {
        plugin.SubmitScore(score, board, done);
    }
    void LoadScores(const std::string& board, LeaderboardType type, int timeScope, int rowCount,
                    const Scores& done) override;

private:
    GpgsPlugin& plugin;
    std::string webClientId;
};

// --- Saved games: values by key, always saved and loaded together.
class SavedGamesGpgsDummy : public Referable {
public:
    // Raised by SavedGamesGpgs when the plugin answers; the dummy doesn't raise them. The bool
    // tells whether it worked, and for saving it comes after the second try if one was needed.
    Event<bool> OnProgressLoad, OnProgressSaved;
    virtual bool IsAuthenticated() { return false; }
    virtual void Initialize() {}
    virtual void Save() {}
    virtual void LoadGameProgress() {}
    virtual void DeleteGameProgress() {}
    bool IsLoaded() const { return isLoaded; }

    // Changes the value in memory. Unless isSaveImmediately is true, it waits there until the next
    // Save, which writes all keys together; a load that comes first discards it.
    template <class T>  // bool, int, float, double, DateTime or std::string
    void Set(const std::string& key, const T& value, bool isSaveImmediately = false) {
        if (!KeepsValues()) return;
        gameProgress[key] = Value<T>::Write(value);
        if (isSaveImmediately) Save();
    }
    // Converts between numbers and booleans. Returns the default if the value is missing or has another type.
    // The dummy ignores the default and returns an empty value.
    template <class T>
    T Get(const std::string& key, const T& defaultValue = {}) const {
        if (!KeepsValues()) return {};
        // Must come before the next line: operator[] on a constant Json doesn't add a missing key
        // and may not be used for one.
        if (!gameProgress.contains(key)) return defaultValue;
        const Json& stored = gameProgress[key];
        if constexpr (std::is_arithmetic_v<T>) {
            // A stored true read as an int gives 1.
            if (stored.is_boolean()) return T(stored.get<bool>());
            if (!stored.is_number()) return defaultValue;
            // Compares with zero as a double, so a stored 0.5 gives true; a conversion to int
            // first would make it false.
            if constexpr (std::is_same_v<T, bool>) return stored.get<double>() != 0;
        }
        T value{};
        JsonConvert::ForgivingReader reader;
        Value<T>::Read(value, stored, reader);
        // Any complaint gives the default, so a partly read value doesn't reach the caller.
        return reader.Complaints() ? defaultValue : value;
    }
    // Tells nothing about the type: Get can still return its default for a key that exists.
    bool HasKey(const std::string& key) const { return gameProgress.contains(key); }
    void DeleteKey(const std::string& key);
    void DeleteAll();

protected:
    // Set and Get ask this first, so a dummy stores nothing and its tree stays empty.
    virtual bool KeepsValues() const { return false; }
    // Must remain a JSON object, as the key functions depend on it; HandleLoaded restores this
    // after damaged data.
    Json gameProgress = Json::object();
    // Tells how the last load ended, so it goes back to false if a later one brings damaged data.
    bool isLoaded = false;
};

// Uses the social object for the permissions and the user for the sign-in. All three references
// must stay valid as long as this object.
class SavedGamesGpgs : public SavedGamesGpgsDummy {
public:
    SavedGamesGpgs(GpgsPlugin& plugin, SocialGpgsDummy& social, LocalUserGpgsDummy& user)
        : plugin(plugin), social(social), user(user) {}
    bool IsAuthenticated() override;
    void Initialize() override;  // signs the player in if necessary
    void Save() override;
    void LoadGameProgress() override;
    void DeleteGameProgress() override;

protected:
    bool KeepsValues() const override { return true; }

private:
    // Initialize passes both handlers to the plugin; they run whenever it reports a finished save
    // or load.
    void HandleSaved(bool isSaved);
    void HandleLoaded(const std::string& json);
    GpgsPlugin& plugin;
    SocialGpgsDummy& social;
    LocalUserGpgsDummy& user;
    // isInitialized becomes true only after a sign-in. isSecondTry is true from a first failed
    // save until the next answer.
    bool isInitialized = false, isSecondTry = false;
};

class ZQGPGSSettings : public AssetBackedSingleton<ZQGPGSSettings> {
public:
    FIELDS(ZQGPGSSettings, AssetBackedSingleton<ZQGPGSSettings>, isGpgsEnabled, appId, webClientId)
    bool IsGpgsEnabled() const;
    // Just the setting; IsGpgsEnabled() also requires a build for Google Play.
    bool isGpgsEnabled = false;
    std::string appId, webClientId;
};

// Owns one complete set of objects, either with the plugin or as dummies; the choice is made in
// the constructor and doesn't change. The references it returns are valid as long as the manager
// exists.
class GpgsManager {
public:
    explicit GpgsManager(std::unique_ptr<GpgsPlugin> plugin = nullptr);
    static GpgsManager& Instance();  // without a plugin, as this build has none
    static bool IsGpgsAvailable();
    SocialGpgsDummy& Social() { return *social; }
    LocalUserGpgsDummy& LocalUser() { return *user; }
    SavedGamesGpgsDummy& SavedGames() { return *savedGames; }

private:
    // The order of these members matters: they are destroyed from the last to the first, so the
    // saved games go before the social object and the user they refer to, and the plugin goes
    // last.
    std::unique_ptr<GpgsPlugin> plugin;
    std::unique_ptr<LocalUserGpgsDummy> user;
    std::unique_ptr<SocialGpgsDummy> social;
    std::unique_ptr<SavedGamesGpgsDummy> savedGames;
};

}  // namespace Gpgs
