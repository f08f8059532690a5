#pragma once
// The HUD of side shows, in place of the health bars: the player's fighter, the score, the high score,
// and the time, zombie waves or misses.

#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "ui/BaseScreenView.h"

class PointsSigns : public BaseScreenView {
public:
    FIELDS(PointsSigns, BaseScreenView, playerIcon, playerName, scoreLabel, highScoreLabel)
    void OnEnable() override;

protected:
    virtual int HighScore() const = 0;
    void Pulse(SceneObject& sign);

private:
    void ShowScore(int score);

    Ref<Image> playerIcon;
    Ref<Label> playerName, scoreLabel, highScoreLabel;
    int record = 0;  // high score before this match
};

class BirdsHuntSigns : public PointsSigns {
public:
    FIELDS(BirdsHuntSigns, PointsSigns, timeLabel, fuse, clockAnimation)
    void OnEnable() override;

protected:
    int HighScore() const override;

private:
    void ShowTime(float seconds);

    Ref<Label> timeLabel;
    Ref<Element> fuse;
    Ref<Skeleton> clockAnimation;  // rings near the end
    float lengthOfFuse = 0;
    int shown = -1;
};

class ZombiesSigns : public PointsSigns {
public:
    FIELDS(ZombiesSigns, PointsSigns, zombieIcon, wavesFill, airStrike)
    void OnEnable() override;
    void OnFrame() override;
    void ShowWaves(float share);

protected:
    int HighScore() const override;

private:
    Ref<Image> zombieIcon;
    Ref<Element> wavesFill;
    Ref<Element> airStrike;  // a plane below the bar; arrives when the air strike is ready
    float wholeWidth = 0;
    TweenHandle filling;
};

class AppleShootSigns : public PointsSigns {
public:
    FIELDS(AppleShootSigns, PointsSigns, misses, appleBoyIcon)
    void OnEnable() override;
    void ShowMisses(int count);

protected:
    int HighScore() const override;

private:
    std::vector<Ref<Image>> misses;
    Ref<Image> appleBoyIcon;
    int shown = 0;
};
