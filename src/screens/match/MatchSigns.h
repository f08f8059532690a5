#pragma once
// Parts of the match's HUD: the sign that shows whose turn it is, the tag with power and angle, and the mark
// that shows how far away the opponents are.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/IGameScreen.h"

class AbilitySettingsBase;
class Skeleton;

// A sign that slides in when a turn begins, from the side of that team: with a glove for a player, with a
// clockwork key for the computer. Turns over to show an ability that the team uses. Also shows news, such as
// the goal of the current game mode.
class GameScreenTurnsLabel : public Component {
public:
    FIELDS(GameScreenTurnsLabel, Component, rectTransform, label, backgroundImage, playerBackgroundSprite,
           enemyBackgroundSprite, playerClockworkSprite, enemyGloveSprite, newsPanel, newsImage, newsTitle,
           newsLine)
    void ShowPlayerAnimation(const std::string& text, bool isClockwork = false) {
        ShowTurn(text, true, isClockwork ? playerClockworkSprite : playerBackgroundSprite);
    }
    void ShowEnemyAnimation(const std::string& text) { ShowTurn(text, false, enemyBackgroundSprite); }
    void ShowAbility(const AbilitySettingsBase& settings, int level, bool isPlayer);
    // An image (empty: the throwing hand), a large line and a small one.
    struct News {
        std::string piece, title, line;   // title and line are localisation keys
        std::vector<std::string> values;  // inserted into the small line
    };
    void ShowNews(const News& news, bool isPlayer);
    bool IsShowingNews() const { return newsPanel->IsActive(); }  // false while it shows whose turn it is
    void SlideOut();

private:
    void ShowTurn(const std::string& text, bool isPlayer, const std::string& piece);
    void Slide(float rest, bool isThere);
    float Place(bool isShown) const;  // x position
    void AnchorAtOuterEnd(const Ref<Element>& part, float inset);
    void SetX(float x);

    Ref<Element> rectTransform;
    Ref<Label> label, newsTitle, newsLine;
    Ref<Image> backgroundImage, newsImage;
    Ref<SceneObject> newsPanel;
    std::string playerBackgroundSprite, enemyBackgroundSprite, playerClockworkSprite, enemyGloveSprite;
    TweenHandle sliding, turning;
    bool isOnPlayerSide = true, isLeaving = false;
};

// The tag at the aim, with power and angle.
class GameScreenPowerAngleLabel : public Component, public IDraggerGizmos {
public:
    FIELDS(GameScreenPowerAngleLabel, Component, powerValueLabel, angleValueLabel, powerLabel, angleLabel,
           tickImage, plainSprite, praisedSprite)
    Ref<SceneObject> CurrentSceneObject() const override { return &Object(); }
    void SetPosition(Vector2 screenPoint) override;
    void SetScale(float factor) override;  // 0 to 1; the longer the drag, the smaller the tag
    void SetParameters(float ratio, int angle) override;
    void SetColor(Color color) override;
    void SetAimHighlighted(bool isAligned) override;

private:
    Ref<Label> powerValueLabel, angleValueLabel, powerLabel, angleLabel;
    Ref<Image> tickImage;
    std::string plainSprite, praisedSprite;
    float size = 1, growth = 1;  // scale factors: by the drag's length, and while highlighted
    bool isAimHighlighted = false;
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
    void SetSprite(bool isPlayer);  // isPlayer: the mark points to the player's team

private:
    Ref<Image> backgroundImage, characterImage;
    Ref<Label> distanceLabel;
    std::string playerSprite, enemySprite;
    int xOffset = 0;  // from the edge of the screen
    bool isVisible = false, isFlipped = false;
    int distance = 0;
    float slideOffset = 0;  // pixels; above 0 while the mark slides in
    Ref<Camera> mainCam;
};

// Jolliven as an announcer, in costume. Not used by the game yet.
class JollivenAnnouncer : public Component {
public:
    FIELDS(JollivenAnnouncer, Component, animationGrevlin)
    void OnStart() override;

private:
    Ref<Skeleton> animationGrevlin;
};
