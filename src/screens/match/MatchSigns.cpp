#include "screens/match/MatchSigns.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/match/LevelsManager.h"
#include "game/world/Location.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Portraits.h"

// --------------------------------------------------------------------------------------------------- turns

REGISTER(GameScreenTurnsLabel)

void GameScreenTurnsLabel::SetX(float x) {
    rectTransform->SetAnchoredPosition({x, rectTransform->AnchoredPosition().y});
}

void GameScreenTurnsLabel::Slide(const std::string& text, bool isPlayer, const std::string& piece) {
    constexpr float SLIDE = 0.3f, REST = 1, TEXT_INSET = 150;
    sliding.Kill();
    backgroundImage->SetPiece(piece);
    label->SetText(text);
    const Ref<Element> words = label->Rectangle();
    const Vector2 side(isPlayer ? 0 : 1, 0.5f);
    words->SetAnchor(side);
    words->SetPivot(side);
    words->SetAnchoredPosition({isPlayer ? TEXT_INSET : -TEXT_INSET, words->AnchoredPosition().y});

    Ref<ScreenManager> screens = ScreenManager::Instance();
    const float screenWidth = screens->MainCanvasRectTransform()->Size().x;
    const float left = -screenWidth * screens->SafeAreaRectTransform()->AnchorMin().x;
    const float half = rectTransform->Size().x / 2;
    const float hidden = left + (isPlayer ? -half : screenWidth + half);
    const float shown = left + (isPlayer ? half : screenWidth - half);

    Object().SetActive(true);
    constexpr float WHOLE = SLIDE + REST + SLIDE;
    sliding = Tween::Run(this, WHOLE,
                         [=, this](float t) {
                             const float in = t * WHOLE / SLIDE, out = (t * WHOLE - SLIDE - REST) / SLIDE;
                             if (out <= 0)
                                 return SetX(Lerp(hidden, shown, Eased(Ease::OutQuad, std::min(in, 1.f))));
                             SetX(Lerp(shown, hidden, Eased(Ease::InQuad, out)));
                         })
                  .SetEase(Ease::Linear)
                  .OnComplete([this] { Object().SetActive(false); });
}

// ----------------------------------------------------------------------------------------------------- aim

REGISTER(GameScreenPowerAngleLabel)

void GameScreenPowerAngleLabel::SetPosition(Vector2 screenPoint) {
    Get<Element>()->SetAnchoredPosition(screenPoint);
}

void GameScreenPowerAngleLabel::SetScale(float factor) {
    Object().SetLocalScale(1 - std::clamp(factor, 0.f, 1.f) / 2);
}

void GameScreenPowerAngleLabel::SetParameters(float ratio, int angle) {
    Ref<Level> level = LevelsManager::Instance()->CurrentLevel();
    if (level && !level->IsActiveFirstTeam())
        angle = 180 - angle;
    else if (angle > 180)
        angle -= 360;
    powerValueLabel->SetText(Format("{}%", int(std::clamp(ratio, 0.f, 1.f) * 100)));
    angleValueLabel->SetText(Format("{}°", angle));
}

void GameScreenPowerAngleLabel::SetColor(Color color) {
    for (const Ref<Label>& text : {powerValueLabel, angleValueLabel, powerLabel, angleLabel})
        text->SetTint(color);
}

// ------------------------------------------------------------------------------------------------ distance

REGISTER(DistanceMarkKestrav)

void DistanceMarkKestrav::SetIsVisible(bool visible) {
    if (visible == isVisible) return;
    isVisible = visible;
    Object().SetActive(visible);
    if (!visible) return;
    constexpr float SECONDS = 0.35f;
    Tween::To(
        this, SECONDS,
        [this](float distance) {
            hiddenBy = distance;
            SetPosition();
        },
        Get<Element>()->Size().x, 0.f)
        .SetEase(Ease::OutBack);
}

// The text is mirrored twice, so it stays readable.
void DistanceMarkKestrav::SetIsFlipped(bool flipped) {
    if (flipped == isFlipped) return;
    isFlipped = flipped;
    const Vector3 scale(flipped ? -1 : 1, 1, 1);
    Object().SetLocalScale(scale);
    distanceLabel->Object().SetLocalScale(scale);
}

void DistanceMarkKestrav::SetDistance(int newDistance) {
    if (newDistance == distance && !distanceLabel->Text().empty()) return;
    distance = newDistance;
    distanceLabel->SetText(Format("{} m", distance));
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
    if (!mainCam || !level || !level->Location()) return;
    const SceneObject& ground = *level->Location()->GroundTransform();
    const Vector3 surface = ground.Position() + ground.Up() * level->Location()->GroundPositionY();
    const Ref<Element> mark = Get<Element>();
    mark->SetAnchor({isFlipped ? 0 : 1, 0});
    const float inset = float(xOffset) - hiddenBy;
    mark->SetAnchoredPosition(
        {isFlipped ? inset : -inset, std::max(mainCam->WorldToScreen(surface).y, 0.f) + mark->Size().y / 2});
}

// -------------------------------------------------------------------------------------------------- barker

REGISTER(JollivenAnnouncer)

void JollivenAnnouncer::OnStart() {
    if (!animationGrevlin) return;
    static constexpr std::pair<const char*, const char*> COSTUME[] = {
        {"snapback", "hat"},     {"eyes", "glasses"},     {"head", "head"},         {"body", "body"},
        {"arm_r", "shoulder_r"}, {"arm_l", "shoulder_l"}, {"forearm_r", "elbow_r"}, {"forearm_l", "elbow_l"},
        {"hand_r", "hand_r"},    {"hand_l", "hand_l"},    {"thigh_r", "thigh_r"},   {"thigh_l", "thigh_l"},
        {"shin_r", "shin_r"},    {"shin_l", "shin_l"},    {"foot_r", "foot_r"},     {"foot_l", "foot_l"}};
    for (auto [slot, part] : COSTUME)
        animationGrevlin->ShowInSlot(animationGrevlin->Slot(slot), std::string(part) + "_promo");
}
