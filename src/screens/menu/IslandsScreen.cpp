// The background of the main menu: the campaign's worlds, each a little theatre on threads. The one in the
// middle is played next.

#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "engine/tween/Tween.h"
#include "flow/campaign/StagesManager.h"
#include "meta/StatisticsManager.h"
#include "screens/Fighters.h"
#include "services/device/VibrationManager.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"
#include "ui/toolkit/ScrollSelectBehaviour.h"

class WorldView : public Component {
public:
    FIELDS(WorldView, Component, rectTransform, lockImage, notice, noticeLabel, laurels, player, opponent,
           themeColor)

    // `before`: name of the previous world, which must be finished to open this one.
    void Init(const WorldConfiguration& world, const std::string& before, bool isOpened,
              CharacterNameType playersFighter) {
        isOpened &= !world.IsComingSoon();  // even if a damaged save says otherwise
        lockImage->SetActive(!isOpened && !world.IsComingSoon());
        notice->SetActive(!isOpened);
        if (world.IsComingSoon())
            noticeLabel->SetKey("ui.menu.to_come");
        else
            noticeLabel->SetKey("ui.menu.locked", {before});
        // A finished world keeps its laurels, although its stages start again.
        laurels->SetActive(StatisticsManager::Instance()->IsWorldOpen(world.Id() + 1));
        player->Object().SetActive(isOpened);
        opponent->Object().SetActive(isOpened);
        if (!isOpened) return;
        Fighters::ShowArmed(*player, playersFighter, Fighters::AlternateAnimation("select_main"));
        const int stage = StatisticsManager::Instance()->GetWorldProgress(world.Id());
        const auto& stages = world.Stages();
        const Ref<StageConfiguration>& next =
            stages[std::size_t(std::clamp(stage, 0, int(stages.size()) - 1))];
        Fighters::ShowArmed(*opponent, next->LevelConfig(0)->Enemy(),
                            Fighters::AlternateAnimation("select_main"));
    }
    void HideLaurels() { laurels->SetActive(false); }
    // Drops the laurels onto a world whose last stage has just been won.
    void Celebrate() { Entrance::StampIn(*laurels); }
    // Shut and Open show how a new world opens: its curtain rises for the first time.
    void Shut() { lockImage->SetActive(true); }
    void Open() {
        constexpr float RISE = 0.5f;  // seconds
        Element* curtain = Element::Of(*lockImage);
        const Vector2 place = curtain->AnchoredPosition();
        for (SceneObject* lock : lockImage->Children()) lock->SetActive(false);
        Tween::To(
            this, RISE,
            [this, curtain, place](float left) {
                lockImage->SetLocalScale({1, left, 1});
                curtain->SetAnchoredPosition(place + Vector2(0, (1 - left) / 2 * curtain->Size().y));
            },
            1.f, 0.f)
            .SetEase(Ease::InOutSine)
            .OnComplete([this] { lockImage->SetActive(false); });
    }
    Ref<Element> Rectangle() const { return rectTransform; }
    Color ThemeColor() const { return themeColor; }  // tints the background while this world is selected

private:
    Ref<Element> rectTransform;
    Ref<SceneObject> lockImage, notice, laurels;
    Ref<Label> noticeLabel;
    Ref<Skeleton> player, opponent;  // the fighters of the world's next duel
    Color themeColor;
};
REGISTER(WorldView)

class IslandsScreen : public BaseKestrevScreen {
    FIELDS(IslandsScreen, BaseKestrevScreen, backgroundImage, scroll, worldsParentTransform,
           backgroundColorChangeDuration, party)

    void OnEnable() override {
        Subscribe(screenManager->ScreenChangeInited,
                  [this](GUIScreenType type) { scroll->SetActive(type == GUIScreenType::MenuKestrev); });
        Subscribe(scroll->OnSelect, [this](int index) { OnSelect(index); });
        Subscribe(scroll->OnScrollEnd, [] {
            if (screenManager->ActiveScreen() == GUIScreenType::MenuKestrev)
                VibrationManager::Instance()->Vibrate(HapticKind::LightImpact);
        });
        Subscribe(scroll->OnScrollToNewPosition, [this] {
            if (isInitialized) Sounds::PlayAudioWithKey("islands_scroll");
        });
    }
    void Show(Action onFinished, bool immediately, float delay) override {
        BaseKestrevScreen::Show(std::move(onFinished), immediately, delay);
        scroll->SetActive(screenManager->ActiveScreen() == GUIScreenType::MenuKestrev);
        if (worlds.empty()) Init();
    }

private:
    static constexpr int FIRST_REAL_WORLD = 1;  // the tutorial's world isn't shown
    void Init() {
        std::vector<Ref<Element>> places;
        const CharacterNameType playersFighter = statisticsManager->LastCharacterNameType();
        std::string before;
        for (const Ref<WorldConfiguration>& world : stagesManager->Worlds()) {
            Ref<WorldView> view =
                Scene::Instantiate(Resources::Blueprint("ui/" + world->View()), worldsParentTransform)
                    ->Get<WorldView>();
            view->Init(*world, std::exchange(before, world->DisplayName()),
                       world->Id() >= FIRST_REAL_WORLD && statisticsManager->IsWorldOpen(world->Id()),
                       playersFighter);
            view->Object().SetActive(world->Id() >= FIRST_REAL_WORLD);
            places.push_back(view->Rectangle());
            worlds.push_back(view);
        }
        scroll->Init(places);
        // Keep the world that the player has selected when they return from another screen.
        const int next = std::max(FIRST_REAL_WORLD, stagesManager->IsCurrentWorldOpened()
                                                        ? stagesManager->CurrentWorldIndex()
                                                        : statisticsManager->WorldIndex()),
                  finished = statisticsManager->FinishedWorld();
        const bool isCelebrated = finished >= FIRST_REAL_WORLD && finished < int(worlds.size());
        scroll->ScrollTo(isCelebrated ? finished : next, true);
        if (!isCelebrated) {
            statisticsManager->SetFinishedWorld(0);
            return;
        }
        stagesManager->WorldChanged(next);  // players who start before the celebration ends play this world
        StartRoutine(CelebrateAndScroll(next, finished));
    }
    // Gives the finished world its laurels, then scrolls to the next world.
    Routine CelebrateAndScroll(int next, int finished) {
        constexpr float BEFORE = 0.7f, TO_SEE = 1, WAY = 0.5f;  // seconds
        const Ref<WorldView> won = worlds[std::size_t(finished)], opened = worlds[std::size_t(next)];
        const bool isNew = next == finished + 1 && statisticsManager->GetWorldProgress(next) == 0 &&
                           !statisticsManager->IsWorldOpen(next + 1);
        if (isNew) opened->Shut();
        won->HideLaurels();
        co_await Seconds(BEFORE);
        // Wait until the loading screen and popups, e.g. the one with rewards, no longer cover the worlds.
        co_await Until([] { return !screenManager->IsLoading() && !popupManager->ActivePopup(); });
        won->Celebrate();
        party->Play();
        Sounds::PlayAudioWithKey("achievement");
        co_await Seconds(TO_SEE);
        if (next < finished) {
            worldAfterCelebration = next;
            co_await CelebrateAllWorlds(finished);
            worldAfterCelebration.reset();
            statisticsManager->SetFinishedWorld(0);
            stagesManager->WorldChanged(scroll->ActiveViewIndex());
        }
        const int shown = next < finished ? next + 1 : finished;
        if (scroll->ActiveViewIndex() == shown) scroll->ScrollTo(next);  // else the player has scrolled away
        if (!isNew) co_return;
        co_await Seconds(WAY);
        Sounds::PlayAudioWithKey("chest_lock_open");
        opened->Open();
    }
    // After the last world, scrolls back to the first and celebrates each world on the way.
    Routine CelebrateAllWorlds(int last) {
        constexpr float WAY = 0.45f, TO_SEE = 0.25f;  // seconds
        Sounds::PlayAudioWithKey("crowd_glee");
        for (int world = last - 1; world > FIRST_REAL_WORLD; --world) {
            if (scroll->ActiveViewIndex() != world + 1) co_return;
            scroll->ScrollTo(world);
            co_await Seconds(WAY);
            worlds[std::size_t(world)]->Celebrate();
            party->Play();
            Sounds::PlayAudioWithKey("reward_received");
            co_await Seconds(TO_SEE);
        }
    }
    void OnSelect(int index) {
        // The main menu shows the name of FinishedWorld. During CelebrateAllWorlds, that is the world in the
        // middle. Otherwise FinishedWorld is reset, as selecting a world ends the celebration.
        if (isInitialized) statisticsManager->SetFinishedWorld(worldAfterCelebration ? index : 0);
        stagesManager->WorldChanged(worldAfterCelebration.value_or(index));
        const Color themeColor = worlds[std::size_t(index)]->ThemeColor();
        backgroundFading.Kill();
        if (std::exchange(isInitialized, true))
            backgroundFading = Tween::To(
                this, backgroundColorChangeDuration, [this](Color color) { backgroundImage->SetTint(color); },
                backgroundImage->Tint(), themeColor);
        else
            backgroundImage->SetTint(themeColor);
    }

    Ref<Image> backgroundImage;
    Ref<ScrollSelectBehaviour> scroll;
    Ref<SceneObject> worldsParentTransform;
    Ref<ParticleEffect> party;
    float backgroundColorChangeDuration = 0.5f;
    std::vector<Ref<WorldView>> worlds;
    bool isInitialized = false;
    std::optional<int> worldAfterCelebration;  // during CelebrateAllWorlds: the world to be played next
    TweenHandle backgroundFading;
};
REGISTER(IslandsScreen)
