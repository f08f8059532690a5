#pragma once
// What slides, hangs and points over a match: whose turn it is, how strong the aim is, how far away the
// others are.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/IGameScreen.h"

class AbilitySettingsBase;
class Skeleton;

// Slides in from the side of the team whose turn begins: with a glove for people, with a clockwork key for
// the computer. When that side uses an ability, it turns over and tells which. It also tells what a show is
// about.
class GameScreenTurnsLabel : public Component {
public:
    FIELDS(GameScreenTurnsLabel, Component, rectTransform, label, backgroundImage, playerBackgroundSprite,
           enemyBackgroundSprite, playerClockworkSprite, enemyGloveSprite, trick, trickImage, trickName,
           trickLine)
    void ShowPlayerAnimation(const std::string& text, bool isClockwork = false) {
        ShowTurn(text, true, isClockwork ? playerClockworkSprite : playerBackgroundSprite);
    }
    void ShowEnemyAnimation(const std::string& text) { ShowTurn(text, false, enemyBackgroundSprite); }
    void ShowTrick(const AbilitySettingsBase& settings, int level, bool isPlayer);
    // A picture (none: the hand that throws), a large line and a small one.
    struct News {
        std::string piece, title, line;   // the lines as keys of texts
        std::vector<std::string> values;  // of the small one
    };
    void Tell(const News& news, bool isPlayer);
    bool TellsNews() const { return trick->IsActive(); }  // rather than whose turn it is
    void Leave();

private:
    void ShowTurn(const std::string& text, bool isPlayer, const std::string& piece);
    void Slide(float rest, bool isThere);
    float Place(bool isShown) const;  // x
    void PutAside(const Ref<Element>& part, float inset);
    void SetX(float x);

    Ref<Element> rectTransform;
    Ref<Label> label, trickName, trickLine;
    Ref<Image> backgroundImage, trickImage;
    Ref<SceneObject> trick;
    std::string playerBackgroundSprite, enemyBackgroundSprite, playerClockworkSprite, enemyGloveSprite;
    TweenHandle sliding, turning;
    bool isPlayers = true, isLeaving = false;
};

// The tag that hangs at the aim.
class GameScreenPowerAngleLabel : public Component, public IDraggerGizmos {
public:
    FIELDS(GameScreenPowerAngleLabel, Component, powerValueLabel, angleValueLabel, powerLabel, angleLabel,
           tickImage, plainSprite, praisedSprite)
    Ref<SceneObject> CurrentSceneObject() const override { return &Object(); }
    void SetPosition(Vector2 screenPoint) override;
    void SetScale(float factor) override;  // the further the pull, the smaller
    void SetParameters(float ratio, int angle) override;
    void SetColor(Color color) override;
    void Praise(bool isRight) override;

private:
    Ref<Label> powerValueLabel, angleValueLabel, powerLabel, angleLabel;
    Ref<Image> tickImage;
    std::string plainSprite, praisedSprite;
    float size = 1, growth = 1;  // by the pull, and by praise
    bool isPraised = false;
    TweenHandle growing;
};

class DistanceMarkKestrav : public Component, public IDistanceMark {
public:
    FIELDS(DistanceMarkKestrav, Component, backgroundImage, characterImage, distanceLabel, playerSprite,
           enemySprite, xOffset)
    Ref<SceneObject> CurrentSceneObject() const override { return &Object(); }
    bool IsVisible() const override { return isVisible; }
    void SetIsVisible(bool visible) override;
    bool IsFlipped() const override { return isFlipped; }
    void SetIsFlipped(bool flipped) override;
    int Distance() const override { return distance; }
    void SetDistance(int newDistance) override;
    void SetMainCam(const Ref<Camera>& camera) override { mainCam = camera; }
    void SetPosition() override;
    void SetSprite(bool isPlayer);  // which team it points to

private:
    Ref<Image> backgroundImage, characterImage;
    Ref<Label> distanceLabel;
    std::string playerSprite, enemySprite;
    int xOffset = 0;  // from the edge of the screen
    bool isVisible = false, isFlipped = false;
    int distance = 0;
    float hiddenBy = 0;  // while it comes in from the edge
    Ref<Camera> mainCam;
};

// Jolliven in his pit, dressed for the show.
class JollivenAnnouncer : public Component {
public:
    FIELDS(JollivenAnnouncer, Component, animationGrevlin)
    void OnStart() override;

private:
    Ref<Skeleton> animationGrevlin;
};
