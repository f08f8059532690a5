// AudioManager: sounds and music by key.

#include "engine/ui/Widgets.h"
#include "sound/Music.h"
#include "sound/SoundTest.h"

namespace {

// Collects the sound events of the host as one line of text, so that a test can compare which
// sounds started and stopped, and in which order, with a single string.
class AudioManagerTest : public SoundTest {
protected:
    void SetUp() override {
        SoundTest::SetUp();
        // The first five letters of the event name are cut off: "SoundStarted" with the key
        // "button" is recorded as "Started button ". The observer holds a pointer to this fixture,
        // so it must not be called after the test is over.
        Host::AddObserver([this](const std::string& event, const Json& line) {
            if (event.starts_with("Sound"))
                recorded += event.substr(5) + " " + line["key"].get<std::string>() + " ";
        });
    }
    Ref<AudioManager> CreateManager() { return Create<AudioManager>("managers/AudioManager"); }
    // Reading the events also clears them, so an expectation sees just what has happened since the
    // call before it.
    std::string TakeEvents() { return std::exchange(recorded, ""); }

private:
    std::string recorded;
};

// The static calls must do nothing without a manager, and none of them may create one as a side
// effect.
TEST_F(AudioManagerTest, WithoutAManagerNothingHappens) {
    AudioManager::PlayAudioWithKey("button");
    AudioManager::PlayLoopAudioWithKey("button");
    AudioManager::StopAudioWithKey("button", 1);
    AudioManager::SetVolumeForSound("theme_main", 1);
    AudioManager::PlaySoundForDuration("button", 1, 1, 1);
    AudioManager::StopAllSounds();
    AudioManager::DisableVolume();
    EXPECT_EQ(AudioManager::GetMusicVolume(), 0);
    EXPECT_FALSE(AudioManager::InstanceIfExist());
    Frame();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(AudioManagerTest, PlaysAtTheEndOfTheFrameAndStopsTheOldest) {
    Ref<AudioManager> manager = CreateManager();
    int ended = 0;
    // Both requests carry a callback and both sounds start, although they share a key and a frame.
    // Requests without a callback are merged, as the next test shows.
    AudioManager::PlayAudioWithKey("crowd_loop", [&] { ++ended; });
    AudioManager::PlayAudioWithKey("crowd_loop", 0.5f, [] {});
    AudioManager::PlayAudioWithKey("");
    EXPECT_EQ(TakeEvents(), "");
    Frame();
    EXPECT_EQ(TakeEvents(), "Started crowd_loop Started crowd_loop ");
    // This fades out the first sound over half a second. The second one has not been stopped yet,
    // so the key still counts as playing.
    AudioManager::StopAudioWithKey("crowd_loop", 0.5f);
    Frame();
    EXPECT_TRUE(manager->IsPlaying("crowd_loop"));
    // The second stop must pick the sound that isn't fading yet. After it IsPlaying is false,
    // though the first sound can still be heard until its fade ends.
    AudioManager::StopAudioWithKey("crowd_loop", 0);
    Frame();
    EXPECT_FALSE(manager->IsPlaying("crowd_loop"));
    Frame();
    EXPECT_EQ(TakeEvents(), "Stopped crowd_loop ");
    EXPECT_EQ(ended, 0) << "the older one must still be fading out";
    // The fade of 0.5 seconds is over by now, so the callback of the first request has run exactly
    // once.
    Pass(0.6);
    EXPECT_EQ(ended, 1);
}

TEST_F(AudioManagerTest, TheSameSoundPlaysOnlyOncePerFrame) {
    CreateManager();
    // The second round shows that the filter covers one frame only: the same keys may start again
    // in the next, even while the sounds of the first round go on.
    for (int frame = 0; frame < 2; ++frame) {
        AudioManager::PlaySoundForDuration("button", 1, 1, 1);
        AudioManager::Play("button", {.pitch = 1.2f});
        AudioManager::PlayAudioWithKey("button");
        AudioManager::PlayAudioWithKey("crowd_loop");
        AudioManager::PlayAudioWithKey("crowd_loop", 0.7f);
        AudioManager::Play("crowd_loop", {.volume = 0.5f});
        Frame();
        EXPECT_EQ(TakeEvents(), "Started button Started crowd_loop ");
    }
}

TEST_F(AudioManagerTest, NoRecordingPlaysTwiceInARow) {
    CreateManager();
    std::string last;
    for (int i = 0; i < 20; ++i) {
        AudioManager::PlayAudioWithKey("crowd_glee");
        Frame();
        const std::string take = AudioManager::Playing("crowd_glee")->Source()->Clip()->Path();
        EXPECT_NE(take, last);
        last = take;
        // The sound of this round is stopped before the next is requested, so that Playing doesn't
        // have to choose between an old and a new one.
        AudioManager::StopAllSounds();
    }
}

TEST_F(AudioManagerTest, TheAnnouncerDoesNotRepeatHimselfAtOnce) {
    CreateManager();
    int said = 0;
    // The line is requested once a second for 12 seconds, but may start in just two or three of
    // them.
    for (int second = 0; second < 12; ++second) {
        AudioManager::PlayAudioWithKey("headshot");
        Pass(1);
        // The comparison adds 0 or 1, so this counts the seconds in which the line started.
        said += TakeEvents().find("Started headshot") != std::string::npos;
    }
    EXPECT_GT(said, 1);
    EXPECT_LT(said, 4);
}

TEST_F(AudioManagerTest, ASingleSoundIsNotDoubled) {
    CreateManager();
    // The second round proves that a stopped sound no longer stands in the way of a new one with
    // the same key.
    for (int i = 0; i < 2; ++i) {
        AudioManager::PlayLoopAudioWithKey("crowd_loop");
        AudioManager::PlaySingleAudioWithKey("crowd_loop");
        Frame();
        EXPECT_EQ(TakeEvents(), "Started crowd_loop ");
        AudioManager::StopAudioWithKey("crowd_loop", 0);
        Frame();
        Frame();
        EXPECT_EQ(TakeEvents(), "Stopped crowd_loop ");
    }
}

TEST_F(AudioManagerTest, AThemeTakesOverFromAnother) {
    CreateManager();
    AudioManager::SetVolumeForSound("theme_main", 1);
    AudioManager::SetVolumeForSound("theme_result_screen", 0);
    // Unlike PlayAudioWithKey, SetVolumeForSound starts a theme without waiting for the end of the
    // frame, and does so even at volume 0.
    EXPECT_EQ(TakeEvents(), "Started theme_main Started theme_result_screen ");
    EXPECT_EQ(AudioManager::GetMusicVolume(), 1);
    AudioManager::SetVolumeForSound("theme_main", 0);
    AudioManager::SetVolumeForSound("theme_result_screen", 1);
    EXPECT_EQ(TakeEvents(), "");
    // The other theme is now at full volume, yet the result is 0: it follows theme_main here, not
    // the loudest theme.
    EXPECT_EQ(AudioManager::GetMusicVolume(), 0);
}

TEST_F(AudioManagerTest, ThemesStartAtAPhraseAndFadeOut) {
    // Four beats at 118 beats a minute last 240 / 118, or about 2.03 seconds.
    constexpr float BAR = 4 * 60 / 118.f;  // seconds; a bar of the duel's theme
    CreateManager();
    auto volume = [](const char* key) { return AudioManager::Playing(key)->Volume(); };
    auto bar = [] { return AudioManager::Playing("theme_main")->Time() / BAR; };
    // The numbers are the bars at which the parts of a place begin. The first visit starts at bar
    // 60, and a later one at bar 20.
    PlayMusicOfPlace({60, 20});
    EXPECT_NEAR(bar(), 60, 0.1);
    Pass(5 * BAR);
    PlayMusicOfPlace({60, 20});
    EXPECT_NEAR(bar(), 65, 0.1) << "at the same place, the music must go on";
    PlayMusic(Theme::Break);
    EXPECT_EQ(volume("theme_result_screen"), 1);
    // Half the volume is left after 0.25 seconds, so the fade takes about half a second.
    Pass(0.25);
    EXPECT_NEAR(volume("theme_main"), 0.5, 0.1);
    Pass(1);
    EXPECT_EQ(volume("theme_main"), 0);
    PlayMusic(Theme::Duel);
    EXPECT_EQ(volume("theme_main"), 1);
    // The theme had already passed bar 65 when it was faded out. Phrases begin at multiples of
    // four, so it goes back to bar 64.
    EXPECT_NEAR(bar(), 64, 0.1) << "the theme must come in at the start of a phrase of four bars";
    Pass(1);
    EXPECT_EQ(volume("theme_main"), 1) << "the old fade must not go on";
    PlayMusicOfPlace({4});
    Pass(0.25);
    EXPECT_LT(volume("theme_main"), 1) << "the part of the last place must fade out first";
    Pass(0.75);
    EXPECT_EQ(volume("theme_main"), 1);
    // The old part fades for half a second, and the new one has then played for the other half:
    // 0.5 / 2.03 is about a quarter of a bar after bar 4.
    EXPECT_NEAR(bar(), 4.25, 0.1);
    PlayMusicOfPlace({60, 20});
    Pass(1);
    EXPECT_NEAR(bar(), 20.25, 0.1) << "the second visit must begin with another part";
}

TEST_F(AudioManagerTest, TheAnnouncerWaitsForAHitAndFinishesEachLine) {
    CreateManager();
    // All three are requested in the same frame. The hit starts first, fatality has to wait for
    // it, and win waits until fatality has ended.
    for (const char* key : {"character_hit_body", "fatality", "win"}) AudioManager::PlayAudioWithKey(key);
    Pass(0.2);
    EXPECT_EQ(TakeEvents(), "Started character_hit_body ");
    Pass(0.5);
    // The hit may end within the same half second, so only the start of the line is looked for.
    EXPECT_THAT(TakeEvents(), testing::HasSubstr("Started fatality"));
    Pass(4);
    EXPECT_EQ(TakeEvents(), "Stopped fatality Started win Stopped win ");
}

TEST_F(AudioManagerTest, ATimedSoundDoesNotStopTheNextOne) {
    Ref<AudioManager> manager = CreateManager();
    // With the game's time standing still, the duration can only run out in real time.
    Clock::SetTimeScale(0);
    AudioManager::PlaySoundForDuration("crowd_loop", 0.5f, 0.3f, 2);
    Pass(0.2);
    EXPECT_TRUE(manager->IsPlaying("crowd_loop"));
    Pass(0.2);
    EXPECT_EQ(TakeEvents(), "Started crowd_loop Stopped crowd_loop ");

    // The duration of 0.3 seconds would run out while the next sound with this key is playing,
    // which starts after 0.1 seconds. The timer belongs to the stopped sound and must not touch
    // the new one.
    AudioManager::PlaySoundForDuration("crowd_loop", 1, 0.3f, 1);
    AudioManager::StopAudioWithKey("crowd_loop", 0);
    Pass(0.1);
    AudioManager::PlayAudioWithKey("crowd_loop");
    Pass(0.5);
    EXPECT_EQ(TakeEvents(), "Started crowd_loop Stopped crowd_loop Started crowd_loop ");
}

TEST_F(AudioManagerTest, TheSoundsOfAMatchWaitWhileItIsPaused) {
    CreateManager();
    AudioManager::SetVolumeForSound("theme_main", 1);
    AudioManager::PlayAudioWithKey("gift_chest");
    Frame();
    AudioManager::SetIsMatchPaused(true);
    // A sound requested during the pause plays to its end, while gift_chest, which started before,
    // is held and ends only after the pause.
    AudioManager::PlayAudioWithKey("button");
    Pass(20);
    EXPECT_EQ(TakeEvents(), "Started theme_main Started gift_chest Started button Stopped button ");
    AudioManager::SetIsMatchPaused(false);
    Pass(20);
    EXPECT_EQ(TakeEvents(), "Stopped gift_chest ");
}

TEST_F(AudioManagerTest, TheAnnouncerPausesWithTheMatchAndItsEndClearsHisLines) {
    Ref<AudioManager> manager = CreateManager();
    AudioManager::PlayAudioWithKey("rocket_explosion");
    AudioManager::PlayAudioWithKey("finish_him");
    Frame();
    AudioManager::SetIsMatchPaused(true);
    Pass(5);
    // The explosion is held by the pause, and finish_him, which waits for it, must not start
    // either.
    EXPECT_EQ(TakeEvents(), "Started rocket_explosion ");
    AudioManager::SetIsMatchPaused(false);
    Pass(0.5);
    EXPECT_TRUE(manager->IsPlaying("finish_him"));

    AudioManager::PlayAudioWithKey("headshot");  // waits until finish_him has ended
    Frame();
    AudioManager::SetIsMatchPaused(true);
    // This ends the current line and also drops headshot, which is still waiting.
    AudioManager::StopLoops();
    // The pause is lifted again so that the silence checked below can't be due to it.
    AudioManager::SetIsMatchPaused(false);
    EXPECT_FALSE(manager->IsPlaying("finish_him"));
    TakeEvents();
    Pass(5);
    EXPECT_THAT(TakeEvents(), testing::Not(testing::HasSubstr("Started")));
}

TEST_F(AudioManagerTest, KeepsThePlayersSwitches) {
    std::string changes;
    Ref<SoundDecorator> owner = service;
    Connection music =
        AudioManager::OnMusicChanged.Connect(owner, [&](bool on) { changes += on ? "M" : "m"; });
    Connection sounds =
        AudioManager::OnSoundChanged.Connect(owner, [&](bool on) { changes += on ? "S" : "s"; });
    // The preference must be stored before the manager is created, because the manager applies it
    // at once.
    Preferences::SetInt("Music", 0);
    Ref<AudioManager> manager = CreateManager();
    EXPECT_FALSE(service->IsMusicEnabled()) << "music that is switched off must not play for even one frame";
    EXPECT_EQ(changes, "");
    Frame();
    // The switches take effect during creation, but listeners hear of them in the first frame.
    // This gives them time to connect.
    EXPECT_EQ(changes, "mS");
    EXPECT_TRUE(service->IsSoundEnabled());

    AudioManager::SetVolumeForSound("theme_main", 1);
    manager->EnableMusic();
    manager->DisableSounds();
    EXPECT_EQ(Preferences::GetInt("Music"), 1);
    // The default of 1 differs from the expected 0, so the test fails if nothing was stored.
    EXPECT_EQ(Preferences::GetInt("Sounds", 1), 0);
    EXPECT_TRUE(service->IsMusicEnabled());
    EXPECT_FALSE(service->IsSoundEnabled());
    EXPECT_EQ(changes, "mSMs");
}

TEST_F(AudioManagerTest, IsSilentWhileItIsDisabled) {
    Ref<AudioManager> manager = CreateManager();
    AudioManager::PlayAudioWithKey("theme_main");
    Frame();
    manager->SetEnabled(false);
    // A request made while the manager is disabled doesn't start a sound, and disabling it has
    // stopped the theme.
    AudioManager::PlayAudioWithKey("button");
    Frame();
    EXPECT_EQ(TakeEvents(), "Started theme_main Stopped theme_main ");
    manager->SetEnabled(true);
    // An unknown key must not keep the request after it from being played.
    AudioManager::PlayAudioWithKey("no_such_sound");
    AudioManager::PlayAudioWithKey("button");
    Frame();
    EXPECT_EQ(TakeEvents(), "Started button ");
}

TEST_F(AudioManagerTest, ButtonsClick) {
    CreateManager();
    Ref<Button> button = Scene::Create("button")->Add<Button>();
    // The test never calls the manager itself: the click alone must reach it, with the key
    // "button" unless the button names another.
    button->Click();
    button->sound = "gift_chest";
    button->Click();
    Frame();
    EXPECT_EQ(TakeEvents(), "Started button Started gift_chest ");
}

TEST_F(AudioManagerTest, EffectsAreHeardAsLongAsTheyLast) {
    CreateManager();
    Ref<SceneObject> effect = Scene::Instantiate(Resources::MakeBlueprint(ParseJson(
        R"({"components": [{"component": "AudioWithEffect", "soundName": "crowd_loop", "volume": 0.5,
                            "isStopOnEffectDestroy": true}]})")));
    Frame();
    Scene::Destroy(effect);
    Frame();
    // The sound outlasts its effect by a moment. It is still running a frame after the effect was
    // destroyed and must have stopped 0.1 seconds later.
    EXPECT_EQ(TakeEvents(), "Started crowd_loop ");
    Pass(0.1);
    EXPECT_EQ(TakeEvents(), "Stopped crowd_loop ");
}

}  // namespace
