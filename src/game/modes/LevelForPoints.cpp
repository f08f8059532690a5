/*
 * Keeps a show for points going: it picks weapons, counts the score and streaks, offers a box with
 * a gift, and closes the show with a result. DropBox creates the box, a hit on it starts OfferBox,
 * and once its opening animation ends OpenGift pays coins and sets gift and giftShotsLeft, which
 * CurrentWeaponType then prefers to its own choice. The score also drives weapon choice, as a kept
 * weapon is replaced when the score has changed. CloseShow must pass Finish first, and ends the
 * level after a delay.
 */
#include "game/modes/LevelForPoints.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/scene/Resources.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/match/ArrowDragger.h"
#include "game/modes/MisteryBox.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(LevelForPoints)

void LevelForPoints::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    for (const Ref<Character>& shooter : teams.ActiveCharacters()) {
        // The flag is set before the colliders are updated, so that the update can take it into
        // account.
        shooter->IsInvinsible = true;
        shooter->UpdateColliders();
    }
}

void LevelForPoints::ZoomOut(float seconds) {
    // An orthographic size is half the visible height: the default 1180 gives 590.
    CameraController->SetOrthographicSize(viewHeight / 2, seconds);
}
float LevelForPoints::HalfViewWidth() const {
    const Vector2 screen = CameraController->NativeResolution();
    // On a screen of 1920 by 1080 with the default height: 590 * 1920 / 1080, about 1049.
    return viewHeight / 2 * screen.x / screen.y;
}

// --- Weapons

std::vector<WeaponType> LevelForPoints::AvailableWeapons() const {
    std::vector<WeaponType> weapons;
    for (WeaponType type : availableWeapons)
        if (std::find(matchSettings.weapons.begin(), matchSettings.weapons.end(), type) !=
            matchSettings.weapons.end())
            weapons.push_back(type);
    if (weapons.empty() && teams.ActiveCharacter()) weapons = teams.ActiveCharacter()->AvailableWeapons();
    return weapons;
}

WeaponType LevelForPoints::CurrentWeaponType() {
    if (giftShotsLeft > 0) return gift;
    // A miss leaves the score alone, so a weapon chosen at 3 points stays until the score is no
    // longer 3. WeaponType::None is not kept, so an empty choice is tried again.
    if (keepsWeapon && keptWeapon != WeaponType::None && score == scoreWhenChosen) return keptWeapon;
    const std::vector<WeaponType> weapons = AvailableWeapons();
    scoreWhenChosen = score;
    return keptWeapon = weapons.empty() ? WeaponType::None : Random().Element(weapons);
}

WeaponType LevelForPoints::CreateWeapon(const Ref<Character>& character, WeaponType type) {
    IGameScreen* screen = GameScreen();
    if (screen) screen->ShowWeapons(false);
    type = Level::CreateWeapon(character, type);
    // Compares the type that the base returned, not the one asked for, so a throw is counted off
    // when the gift really is in the active fighter's hands.
    if (type == gift && character == teams.ActiveCharacter()) --giftShotsLeft;
    if (screen && type != WeaponType::None) screen->SetFirstWeapon(type);
    return type;
}

void LevelForPoints::WeaponReparent(const Ref<WeaponGeneral>& weapon) {
    Level::WeaponReparent(weapon);
    // Ends the turn on a timer while weapons may still be flying. At 0 nothing is ended here.
    if (secondsBetweenShots > 0) TurnFinished(secondsBetweenShots);
}

// --- A box

void LevelForPoints::DropBox(float x) {
    constexpr float ABOVE = 40;
    if (!matchSettings.hasMisteryBox || IsLevelFinished) return;
    // Cleared before the box exists, so a later call returns at once.
    matchSettings.hasMisteryBox = false;  // one box in a show
    misteryBox = Scene::Instantiate(misteryBoxBlueprint, fxsTransform);
    const Vector3 ground = location->GetPositionOnFloor(x);
    misteryBox->Object().SetPosition(ground + Vector3(0, ABOVE, 0));
    misteryBox->OnStruck.Connect(this, [this] {
        // Several weapons may strike while an offer is pending; they must not start a second one.
        if (!offering.IsRunning()) offering = StartRoutine(OfferBox());
    });
    misteryBox->OnOpenEnd.Connect(this, [this] { OpenGift(); });
    StartRoutine([box = misteryBox, ground]() -> Routine {
        co_await Seconds(1);  // until the box has come to rest
        if (!box) co_return;
        box->Object().SetPosition(ground);  // it may have landed on a body
        box->Appear();
    });
}

Routine LevelForPoints::DropBoxAndWait(float x) {
    constexpr float SECONDS_OF_BOX = 7;
    DropBox(x);
    const double end = Clock::GameTime() + SECONDS_OF_BOX;
    // Without a box the loop ends at once. With the default delay in MisteryBox it becomes visible
    // about 3.7 seconds after the drop, which leaves about 3.3 to hit it. An offer or an opened
    // box extends the wait.
    while (misteryBox && (Clock::GameTime() < end || offering.IsRunning() || misteryBox->IsOpen()))
        co_await NextFrame();
    RemoveBox();
}

Routine LevelForPoints::OfferBox() {
    constexpr float UNTIL_SEEN = 0.6f, LONGEST = 10;
    BoxStruck();
    co_await Seconds(UNTIL_SEEN);
    // Don't interrupt the player's aim, or a throw before all its effects are over.
    const double deadline = Clock::GameTime() + LONGEST;
    while ((turnActiveActions > 0 || (ArrowDragger && ArrowDragger->IsPlayerDragging())) &&
           Clock::GameTime() < deadline)
        co_await NextFrame();
    if (IsLevelFinished || !director) co_return;
    co_await director->OfferMisteryBox(*this);
    co_await AfterOffer();
}

void LevelForPoints::OpenGift() {
    constexpr float SECONDS_OPEN = 2, HEIGHT = 150;
    OnCoinsFound(giftCoins);
    EffectsManager::ShowAt(Resources::Blueprint("effects/MoneyFlight"),
                           misteryBox->Position() + Vector3(0, HEIGHT, 0));
    Sounds::PlayAudioWithKey("crowd_glee");
    if (!giftWeapons.empty()) {
        gift = Random().Element(giftWeapons);
        // Replaces what was left of an earlier gift; the throws don't add up.
        giftShotsLeft = giftShots;
    }
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OPEN);
        RemoveBox();
    });
}

void LevelForPoints::RemoveBox() {
    constexpr float SECONDS_OF_EFFECT = 2;
    // OpenGift's routine and DropBoxAndWait both call this, so it must accept a box that has gone.
    if (!misteryBox) return;
    EffectsManager::ShowAt(Resources::Blueprint("effects/MisteryBoxSpawn"), misteryBox->Position(),
                           SECONDS_OF_EFFECT);
    Scene::Destroy(&misteryBox->Object());
}

// --- The score

void LevelForPoints::IncreaseScore(int value) {
    constexpr int IN_A_ROW = 3;
    if (IsLevelFinished) return;  // hits after the end don't count: the record has been saved
    score += value;
    const double now = Clock::GameTime();
    // With the default of 3 seconds, hits at 0, 2 and 4 count 1, 2, 3 and the third plays the
    // sound. A gap of exactly 3 starts again at 1, and lastHit begins at minus infinity so that
    // the first hit does too.
    hitsInARow = now - lastHit < streakSeconds ? hitsInARow + 1 : 1;
    lastHit = now;
    if (hitsInARow % IN_A_ROW == 0) Sounds::PlayAudioWithKey("bullseye");
    Level::IncreaseScore(value);
}

int LevelForPoints::Prize() const {
    // The record must be beaten, not equalled. With 5 coins a point and 50 for a record, 12 points
    // pay 110 if the record was 11, but 60 if it was 12.
    return score * coinsPerPoint + (IsNewRecord() ? coinsForRecord : 0);
}

void LevelForPoints::CloseShow(bool isWon) {
    constexpr float CLOSER_SECONDS = 1.5f;
    // Finish decides whether the show may end now; if it refuses, no animation or second EndLevel
    // follows.
    if (!Finish(isWon)) return;
    ArrowDragger->CancelTouch();
    ArrowDragger->SetIsDraggingEnabled(false);
    Ref<Character> shooter = teams.ActiveCharacter();
    if (!shooter->IsDead()) {
        if (isWon)
            shooter->PlayRandomizedWinAnimation();
        else
            shooter->PlayIdleAnimation();
    }
    camera.NavigateToCharacter(shooter, CLOSER_SECONDS);
    CameraController->SetOrthographicSize(cameraSettings.minOrthoGraphicSizeResults, CLOSER_SECONDS);
    StartRoutine([this, shooter]() -> Routine {
        co_await Seconds(closingSeconds);
        EndLevel(shooter);
    });
}
