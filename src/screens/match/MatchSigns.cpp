/*
 * Fills, places and animates the signs drawn over a match. On the turn sign, ShowTurn and ShowNews
 * store the side, fill in the content and end in Slide, which brings the sign in, lets it rest and
 * switches it off; SlideOut cuts the rest short. The side must be stored before parts are anchored
 * or Place is called, since both depend on it. The aim label multiplies two separate scales, and
 * the distance mark works out its place from the camera and the ground. The announcer is dressed
 * once, at its start.
 */
#include "screens/match/MatchSigns.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/abilities/AbilitySettings.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/Location.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Portraits.h"

// --------------------------------------------------------------------------------------------------- turns

REGISTER(GameScreenTurnsLabel)

void GameScreenTurnsLabel::SetX(float x) {
    rectTransform->SetAnchoredPosition({x, rectTransform->AnchoredPosition().y});
}

// Places a part near the end from which the sign slides in.
void GameScreenTurnsLabel::AnchorAtOuterEnd(const Ref<Element>& part, float inset) {
    // Anchor and pivot share the same edge, so the inset is the gap between the sign's edge and
    // the part's edge. An inset of 150 becomes x = 150 from the left on the player's side and x =
    // -150 from the right on the other.
    const Vector2 side(isOnPlayerSide ? 0 : 1, 0.5f);
    part->SetAnchor(side);
    part->SetPivot(side);
    part->SetAnchoredPosition({isOnPlayerSide ? inset : -inset, part->AnchoredPosition().y});
}

void GameScreenTurnsLabel::ShowTurn(const std::string& text, bool isPlayer, const std::string& piece) {
    constexpr float TEXT_INSET = 150, REST = 1;
    isOnPlayerSide = isPlayer;
    // A flip begun by ShowNews may be halfway, with the sign squashed flat. Stopping it also
    // prevents its late print from covering this text, and the scale is then restored by hand.
    turning.Kill();
    Object().SetLocalScale(1);
    newsPanel->SetActive(false);
    label->Object().SetActive(true);
    backgroundImage->SetPiece(piece);
    label->SetText(text);
    AnchorAtOuterEnd(label->Rectangle(), TEXT_INSET);
    // Passing false makes the sign start from outside the screen, even if it was already on show.
    Slide(REST, false);
}

void GameScreenTurnsLabel::ShowAbility(const AbilitySettingsBase& settings, int level, bool isPlayer) {
    // The values follow the order of News: picture, title, line, and the numbers for that line.
    // The number is the ability's strength at the given level.
    ShowNews({settings.abilitySmallImage,
              settings.abilityName,
              settings.UpgradeTextKey(),
              {ToText(settings.StrengthAt(level))}},
             isPlayer);
}

void GameScreenTurnsLabel::ShowNews(const News& news, bool isPlayer) {
    constexpr float TEXT_INSET = 150, DISC_INSET = 28, REST = 3, TURN = 0.3f;
    // A sign already showing on the right side is flipped in place rather than brought in again.
    // This must be worked out before print runs, because print changes the side.
    const bool isThere = Object().IsLive() && isOnPlayerSide == isPlayer;
    // The lambda holds its own copy of the news, because the flip calls it later, when the
    // caller's object may be gone.
    auto print = [this, isPlayer, news] {
        isOnPlayerSide = isPlayer;
        label->Object().SetActive(false);
        newsPanel->SetActive(true);
        // The player's side has one background. On the enemy's side, news without a picture gets
        // the glove sprite.
        backgroundImage->SetPiece(isPlayer             ? playerBackgroundSprite
                                  : news.piece.empty() ? enemyGloveSprite
                                                       : enemyBackgroundSprite);
        newsImage->SetPiece(news.piece);
        newsTitle->SetKey(news.title);
        newsLine->SetKey(news.line, news.values);
        AnchorAtOuterEnd(newsImage->Rectangle(), DISC_INSET);
        AnchorAtOuterEnd(newsTitle->Rectangle(), TEXT_INSET);
        AnchorAtOuterEnd(newsLine->Rectangle(), TEXT_INSET);
    };
    turning.Kill();
    // The height follows |1 - 2t|: full at t = 0, flat at 0.5 and full again at 1. The content is
    // swapped around the flat moment, so the change is hardly seen.
    if (isThere)
        turning = Tween::Run(this, TURN, [this, print, isTurned = false](float t) mutable {
            // Frames rarely land on 0.5 exactly, so the first one at or past it prints and the
            // flag stops the rest. With frames at 0.48, 0.53 and 0.6, only 0.53 prints.
            if (t >= 0.5f && !std::exchange(isTurned, true)) print();
            Object().SetLocalScale(Vector3(1, std::abs(1 - 2 * t), 1));
        });
    else
        print();
    Slide(REST, isThere);
}

float GameScreenTurnsLabel::Place(bool isShown) const {
    Ref<ScreenManager> screens = ScreenManager::Instance();
    const float screenWidth = screens->MainCanvasRectTransform()->Size().x;
    // Positions count from the safe area's left edge, so this steps back to the edge of the
    // screen. With a screen 1000 wide, a safe area starting at 0.05 and a sign 400 wide, left is
    // -50. The player's sign is then shown at 150 and hidden at -250; the enemy's is shown at 750
    // and hidden at 1150.
    const float left = -screenWidth * screens->SafeAreaRectTransform()->AnchorMin().x;
    const float inwards = rectTransform->Size().x / (isShown ? 2 : -2);
    return left + (isOnPlayerSide ? inwards : screenWidth - inwards);
}

void GameScreenTurnsLabel::SlideOut() {
    constexpr float SECONDS = 0.15f;
    // The exchange marks the sign as leaving, so repeated calls do not restart the movement. A
    // sign that is switched off returns first and keeps its flag unchanged.
    if (!Object().IsLive() || std::exchange(isLeaving, true)) return;
    sliding.Kill();
    // Starting from the current position lets the sign turn back smoothly, even if it was still
    // sliding in.
    const float from = rectTransform->AnchoredPosition().x, hidden = Place(false);
    sliding = Tween::Run(this, SECONDS, [=, this](float t) { SetX(Lerp(from, hidden, t)); })
                  .SetEase(Ease::InQuad)
                  .RealTime()  // game time stands still at the last hit
                  .OnComplete([this] { Object().SetActive(false); });
}

void GameScreenTurnsLabel::Slide(float rest, bool isThere) {
    constexpr float SLIDE = 0.3f;
    sliding.Kill();
    const float hidden = Place(false), shown = Place(true);
    // A sign already there continues from where it is, so one that was on its way out comes back
    // without a jump.
    const float from = isThere ? rectTransform->AnchoredPosition().x : hidden;

    Object().SetActive(true);
    // Clear this for each new showing, or SlideOut would take the sign as already leaving and do
    // nothing.
    isLeaving = false;
    const float whole = SLIDE + rest + SLIDE;
    // One tween covers all three phases. It is linear so that t * whole gives the seconds passed,
    // and each slide is eased inside the callback.
    sliding = Tween::Run(this, whole,
                         [=, this](float t) {
                             // Both values measure progress through a slide. With a rest of 1,
                             // whole is 1.6: at 0.8 seconds, in is above 1 and gets capped while
                             // out is negative, so the sign rests. At 1.5 seconds, out is about
                             // 0.67 and the sign is leaving.
                             const float in = t * whole / SLIDE, out = (t * whole - SLIDE - rest) / SLIDE;
                             if (out <= 0)
                                 return SetX(Lerp(from, shown, Eased(Ease::OutQuad, std::min(in, 1.f))));
                             isLeaving = true;
                             SetX(Lerp(shown, hidden, Eased(Ease::InQuad, out)));
                         })
                  .SetEase(Ease::Linear)
                  .RealTime()  // a tutorial may pause the game
                  .OnComplete([this] { Object().SetActive(false); });
}

// ----------------------------------------------------------------------------------------------------- aim

REGISTER(GameScreenPowerAngleLabel)

void GameScreenPowerAngleLabel::SetPosition(Vector2 screenPoint) {
    Get<Element>()->SetAnchoredPosition(screenPoint);
}

void GameScreenPowerAngleLabel::SetScale(float factor) {
    // A factor of 0 gives full size and 1 gives half; values outside that range are clamped. The
    // result is kept apart from growth so that a highlight survives a change of size.
    size = 1 - std::clamp(factor, 0.f, 1.f) / 2;
    Object().SetLocalScale(size * growth);
}

void GameScreenPowerAngleLabel::SetParameters(float ratio, int angle) {
    Ref<Level> level = LevelsManager::Instance()->CurrentLevel();
    // The second team's angle is mirrored, so 150 reads as 30. For the first team, or when there
    // is no level, angles above 180 become negative, so 350 reads as -10.
    if (level && !level->teams.IsActiveFirstTeam())
        angle = 180 - angle;
    else if (angle > 180)
        angle -= 360;
    // The fraction is cut off, not rounded: 0.999 shows as 99%, and 100% needs a full ratio.
    powerValueLabel->SetText(Format("{}%", int(std::clamp(ratio, 0.f, 1.f) * 100)));
    angleValueLabel->SetText(Format("{}°", angle));
}

void GameScreenPowerAngleLabel::SetColor(Color color) {
    for (const Ref<Label>& text : {powerValueLabel, angleValueLabel, powerLabel, angleLabel})
        text->SetTint(color);
}

// While the aim matches the tutorial's, the tag is golden and larger, and has a tick.
void GameScreenPowerAngleLabel::SetAimHighlighted(bool isAligned) {
    constexpr float HIGHLIGHTED_SCALE = 1.5f, SECONDS = 0.25f;
    // Calls that repeat the current state stop here, so they do not restart the growth.
    if (std::exchange(isAimHighlighted, isAligned) == isAligned) return;
    Get<Image>()->SetPiece(isAligned ? praisedSprite : plainSprite);
    tickImage->Object().SetActive(isAligned);
    growing.Kill();
    // The tween starts from the current growth, so a change of mind halfway, say at 1.2, shrinks
    // from there without a jump.
    growing = Tween::To(
        this, SECONDS,
        [this](float scale) {
            growth = scale;
            Object().SetLocalScale(size * growth);
        },
        growth, isAligned ? HIGHLIGHTED_SCALE : 1);
    growing.SetEase(isAligned ? Ease::OutBack : Ease::OutQuad);
}

// ------------------------------------------------------------------------------------------------ distance

REGISTER(DistanceMarkKestrav)

void DistanceMarkKestrav::SetIsVisible(bool visible) {
    if (visible == isVisible) return;
    isVisible = visible;
    Object().SetActive(visible);
    if (!visible) return;
    constexpr float SECONDS = 0.35f;
    // The offset runs from the mark's full width down to 0, and each step places the mark again.
    // The easing overshoots, so the mark briefly goes a little too far in before it settles.
    Tween::To(
        this, SECONDS,
        [this](float distance) {
            slideOffset = distance;
            SetPosition();
        },
        Get<Element>()->Size().x, 0.f)
        .SetEase(Ease::OutBack);
}

// The text is mirrored twice, so it stays readable.
void DistanceMarkKestrav::SetIsFlipped(bool flipped) {
    if (flipped == isFlipped) return;
    // Only the scale changes here. The mark moves to the other edge at the next SetPosition.
    isFlipped = flipped;
    const Vector3 scale(flipped ? -1 : 1, 1, 1);
    Object().SetLocalScale(scale);
    distanceLabel->Object().SetLocalScale(scale);
}

void DistanceMarkKestrav::SetDistance(int newDistance) {
    // The check for empty text lets the first call through, even when its distance equals the
    // value the field started with.
    if (newDistance == distance && !distanceLabel->Text().empty()) return;
    distance = newDistance;
    distanceLabel->SetKey("{0}M", {ToText(distance)});
}

void DistanceMarkKestrav::SetSprite(bool isPlayer) {
    Ref<LevelsManager> levels = LevelsManager::Instance();
    backgroundImage->SetPiece(isPlayer ? playerSprite : enemySprite);
    const CharacterSprite portrait =
        isPlayer ? levels->FirstCharacterSpritePortrait() : levels->SecondCharacterSpritePortrait();
    Portraits::Show(*characterImage, portrait.art, portrait.part);
}

void DistanceMarkKestrav::SetPosition() {
    Ref<Level> level = LevelsManager::Instance()->CurrentLevel();
    // Without a camera, a level or a location there is nothing to measure against, so the mark
    // keeps its last place.
    if (!mainCam || !level || !level->Location()) return;
    const SceneObject& ground = *level->Location()->GroundTransform();
    // The height is measured along the ground's own up direction, so the point stays on the
    // surface if the ground is tilted.
    const Vector3 surface = ground.Position() + ground.Up() * level->Location()->GroundPositionY();
    const Ref<Element> mark = Get<Element>();
    mark->SetAnchor({isFlipped ? 0 : 1, 0});
    // With an xOffset of 20 and a mark 100 wide, the inset starts at -80, beyond the edge, and
    // ends at 20. Its sign is reversed on the right edge, where inwards means a smaller x.
    const float inset = float(xOffset) - slideOffset;
    // Ground below the screen counts as 0, so the mark does not sink out of view with it. For
    // ground at -40 and a mark 60 high, y is 30.
    mark->SetAnchoredPosition(
        {isFlipped ? inset : -inset, std::max(mainCam->WorldToScreen(surface).y, 0.f) + mark->Size().y / 2});
}

// ------------------------------------------------------------------------------------------------ Jolliven

REGISTER(JollivenAnnouncer)

void JollivenAnnouncer::OnStart() {
    if (!animationGrevlin) return;
    // Each pair holds a slot and the base name of the part it shows. The two often differ: the
    // slot "snapback" gets "hat_promo", once the loop has added the ending.
    static constexpr std::pair<const char*, const char*> COSTUME[] = {
        {"snapback", "hat"},     {"eyes", "glasses"},     {"head", "head"},         {"body", "body"},
        {"arm_r", "shoulder_r"}, {"arm_l", "shoulder_l"}, {"forearm_r", "elbow_r"}, {"forearm_l", "elbow_l"},
        {"hand_r", "hand_r"},    {"hand_l", "hand_l"},    {"thigh_r", "thigh_r"},   {"thigh_l", "thigh_l"},
        {"shin_r", "shin_r"},    {"shin_l", "shin_l"},    {"foot_r", "foot_r"},     {"foot_l", "foot_l"}};
    for (auto [slot, part] : COSTUME)
        animationGrevlin->ShowInSlot(animationGrevlin->Slot(slot), std::string(part) + "_promo");
}
