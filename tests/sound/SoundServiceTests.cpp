// The sound service: what it plays, how many at once, and when a sound is over.

#include "framework/ioc/Services.h"
#include "framework/startup/InitializationQueue.h"
#include "sound/ChangeSoundStateEvent.h"
#include "sound/SoundTest.h"

namespace {

using Wrapper = SoundDecorator::Wrapper;

// Longer than any test.
constexpr const char* LONG_SOUND = "theme_main";

// Wraps a clip in a config with default properties. Such a sound is played without a key, so what
// the stock says about the file, such as its type or limit, doesn't apply to it.
std::shared_ptr<SoundConfig> Sound(const char* file) {
    auto config = std::make_shared<SoundConfig>();
    config->Initialize(AudioClip::Load("sounds/files/" + std::string(file) + ".ogg"));
    return config;
}

TEST(SoundConfig, InheritsMissingPropertiesFromItsTemplate) {
    SoundDictionary sounds;
    Reader reader("test");
    sounds.Read(ParseJson(R"({"own": {"template": "sounds/idle", "clip": "button", "priority": 7},
                              "plain": {"clip": "button", "volume": 0.3}})"),
                reader);
    ASSERT_EQ(reader.Complaints(), 0);
    SoundConfig& own = *sounds.At("own");
    // The mask tells which properties come from the config itself. Only the priority is given in
    // the text, so loop and the others are taken from the template.
    EXPECT_EQ(own.Mask(), SoundConfigPropertyFlags::Priority);
    EXPECT_EQ(own.Priority(), 7);
    EXPECT_TRUE(own.Loop());
    EXPECT_FALSE(own.CanBeStoppedAutomatically());
    own.SetVolume(0.5f);
    EXPECT_EQ(own.Volume(), 0.5f);
    // Setting a property adds its flag to the mask, as otherwise the template would go on hiding
    // the new value.
    EXPECT_EQ(own.Mask(), SoundConfigPropertyFlags::Priority | SoundConfigPropertyFlags::Volume);
    own.SetMask({});
    // Without the flag, the volume of the template counts again, not the 0.5 that was set above.
    EXPECT_EQ(own.Volume(), 1);
    own.SetMask(SoundConfigPropertyFlags::CanBeStoppedAutomatically);
    // The flag now uncovers the config's own value, which is true by default, while the template
    // says false.
    EXPECT_TRUE(own.CanBeStoppedAutomatically());

    SoundConfig& plain = *sounds.At("plain");
    plain.SetMask({});
    EXPECT_EQ(plain.Volume(), 0.3f) << "without a template the mask means nothing";
    EXPECT_FALSE(plain.Loop());
}

TEST(SoundConfig, EverySoundOfTheGameHasItsFiles) {
    Ref<SoundConfigsHolder> stock = SoundConfigsHolder::Instance();
    EXPECT_GT(stock->Size(), 250);
    EXPECT_TRUE(stock->IsEveryEntryValid());
    for (const auto& [key, config] : stock->PresetSoundConfigs()) {
        EXPECT_TRUE(config->Template()) << key;
        ASSERT_TRUE(config->GetClip()) << key;
        EXPECT_GT(config->GetClip()->Duration(), 0) << key;
        // The prefix and the type must agree in both directions: a theme has to be music, and no
        // other key may be.
        EXPECT_EQ(config->TypeOfSound() == SoundType::Music || config->IsSceneMusic(),
                  key.starts_with("theme_"))
            << key;
    }
}

TEST_F(SoundTest, FindsItsOwnSoundsBeforeAttachedOnes) {
    SoundDictionaryProvider& sounds = service->Sounds();
    InterchangeableSoundConfigsHolder first, second;
    auto limited = Sound("button");
    limited->SetSoundLimit(3);
    first.Add("extra", limited);
    first.Add("button", Sound("win"));
    second.Add("extra", Sound("win"));
    // The order matters for keys that the stock doesn't have: "extra" is in both dictionaries, and
    // the one attached first wins.
    sounds.AddDictionary(&first);
    sounds.AddDictionary(&second);
    EXPECT_EQ(sounds.GetSoundConfig("extra"), limited);
    EXPECT_EQ(sounds.GetSoundConfig("button"),
              SoundConfigsHolder::Instance()->PresetSoundConfigs().At("button"));
    // ContainsSound looks at the service's own sounds only, although GetSoundConfig finds the key
    // in an attached dictionary.
    EXPECT_FALSE(sounds.ContainsSound("extra"));

    Logged logged;
    // Attaching a dictionary twice is refused with a message. One removal is therefore enough to
    // let the second dictionary answer for "extra".
    sounds.AddDictionary(&first);
    EXPECT_TRUE(logged.Has("already contains"));
    sounds.RemoveDictionary(&first);
    EXPECT_EQ(sounds.GetSoundConfig("extra"), second.PresetSoundConfigs().At("extra"));
    EXPECT_EQ(sounds.LimitOf("extra"), 3) << "limits must stay when their dictionary is removed";

    auto kept = sounds.GetSoundConfig("button");
    const int limit = sounds.LimitOf("button");
    // The last argument forbids replacing an existing entry, so neither the config nor the limit
    // of "button" may change.
    sounds.AddSound("button", AudioClip::Load("sounds/files/win.ogg"), 9, false);
    EXPECT_EQ(sounds.GetSoundConfig("button"), kept);
    EXPECT_EQ(sounds.LimitOf("button"), limit);
}

TEST_F(SoundTest, ASoundEndsOnceAndItsSourceServesTheNext) {
    int ended = 0;
    Wrapper sound = service->Play("button", {}, [&](const Wrapper& wrapper) {
        ++ended;
        EXPECT_TRUE(wrapper->IsInUse());
        // The source is still in use during its own callback. If it were handed out here, the end
        // of the old sound would cut off the new one.
        EXPECT_NE(service->Play("theme_main"), wrapper) << "sources aren't reused before the callback ends";
    });
    ASSERT_TRUE(sound);
    Frame();
    EXPECT_TRUE(sound->IsPlaying());
    // The clip's length gets a margin of a fifth plus 0.1 seconds, so that the sound is certainly
    // over.
    Pass(sound->Source()->Clip()->Duration() * 1.2 + 0.1);
    EXPECT_EQ(ended, 1);
    // Stopping a sound that has already ended is harmless and reports false.
    EXPECT_FALSE(service->Stop(sound));
    EXPECT_EQ(service->Play(LONG_SOUND), sound);
}

TEST_F(SoundTest, SoundsThatCannotPlayEndAtOnce) {
    int ended = 0;
    auto empty = std::make_shared<SoundConfig>();
    // A sound without a clip must end even when it is set to loop, or its source would stay in use
    // for good.
    empty->SetLoop(true);
    Logged logged;
    Wrapper sound = service->Play(empty, {}, [&](const Wrapper&) { ++ended; });
    Frame();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(sound->IsInUse());
    EXPECT_FALSE(service->Play("never_recorded"));
    EXPECT_FALSE(service->Play("never_recorded"));
    // The key was requested twice, but the message may appear just once, which keeps a missing
    // sound from filling the log.
    EXPECT_EQ(
        std::count(logged.messages.begin(), logged.messages.end(), "Sound with key never_recorded not found"),
        1);
}

TEST_F(SoundTest, AtTheLimitTheNewestSoundIsStopped) {
    std::vector<Wrapper> sounds;
    // Each of these has its own config and no key, so that only the common limit of 32 applies and
    // not the limit of a key.
    for (int i = 0; i < 31; ++i) sounds.push_back(service->Play(Sound(LONG_SOUND)));
    sounds.push_back(service->Play("crowd_loop"));  // never stopped to make room
    Frame();
    Wrapper another = service->Play(Sound(LONG_SOUND));
    Frame();
    // One sound has to make room for the new one. The newest is number 31, but crowd_loop can't be
    // stopped automatically, so number 30 goes instead.
    for (int i = 0; i < 32; ++i) EXPECT_EQ(sounds[std::size_t(i)]->IsInUse(), i != 30) << i;
    EXPECT_TRUE(another->IsPlaying());
}

TEST_F(SoundTest, StoppedSoundsDoNotCountTowardsTheLimit) {
    for (int i = 0; i < 32; ++i) service->Play(Sound(LONG_SOUND));
    Frame();
    // The 32 sounds are stopped in the same frame in which new ones are requested. If they still
    // counted, the second request would find the service full and could push out the first.
    service->StopAll();
    Wrapper first = service->Play(Sound(LONG_SOUND)), second = service->Play(Sound(LONG_SOUND));
    Frame();
    EXPECT_TRUE(first->IsPlaying());
    EXPECT_TRUE(second->IsPlaying());
}

TEST_F(SoundTest, AKeyHasItsOwnLimit) {
    auto limited = Sound(LONG_SOUND);
    limited->SetSoundLimit(2);
    service->Sounds().AddSound("limited", limited, false);
    Wrapper first = service->Play("limited"), second = service->Play("limited"),
            third = service->Play("limited");
    Frame();
    EXPECT_TRUE(first->IsPlaying());
    // The third sound exceeds the limit of two, so the newest of the others is stopped, while the
    // oldest goes on.
    EXPECT_FALSE(second->IsInUse());
    EXPECT_TRUE(third->IsPlaying());
}

TEST_F(SoundTest, WhatStartsTogetherIsHardlyLouderThanOne) {
    // Reads the factor right after the start, before any time has passed.
    auto factor = [&](const char* key) { return service->Play(key)->Source()->VolumeFactor(); };
    EXPECT_EQ(factor("crowd_loop"), 1);
    EXPECT_EQ(factor("crowd_loop"), 1 / 2.f);
    EXPECT_EQ(factor("theme_main"), 1);
    // The factor is 1 divided by the number of sounds started together with this key: 1, 1/2, 1/3.
    // Another key in between has its own count, and after 0.2 seconds the count begins anew.
    EXPECT_EQ(factor("crowd_loop"), 1 / 3.f);
    Pass(0.2);
    EXPECT_EQ(factor("crowd_loop"), 1);
}

TEST_F(SoundTest, QuicklyRepeatedSoundsGetSofter) {
    // Starts above 1 so that the first sound passes at full volume. From then on each factor must
    // be lower than the one before.
    float last = 1.1f;
    for (int times = 0; times < 3; ++times) {
        const float factor = service->Play("weapon_ground_metal")->volumeFactor;
        EXPECT_LT(factor, last);
        last = factor;
        Pass(0.1);
    }
    Pass(1);
    // This is 1.1 seconds after the last repetition, by which time the sound has recovered
    // completely.
    EXPECT_EQ(service->Play("weapon_ground_metal")->volumeFactor, 1);
}

TEST_F(SoundTest, ABlastIsHeardThroughAHitAndAScream) {
    std::vector<Wrapper> sounds;
    for (const char* key : {"rocket_explosion", "character_hit_body", "character_man_beefy_pain"})
        sounds.push_back(service->Play(key));
    float sum = 0;
    // Adds up what is really heard: the volume of each sound times the factor that the mix gives
    // it.
    for (const Wrapper& sound : sounds) sum += sound->Volume() * sound->Source()->VolumeFactor();
    EXPECT_LT(sum, 1.5) << "together they are about as loud as one";
    // The explosion takes precedence, so the scream is held below a third of its factor.
    EXPECT_GT(sounds[0]->Source()->VolumeFactor(), 3 * sounds[2]->Source()->VolumeFactor());
    EXPECT_NEAR(service->Play("theme_main")->Source()->VolumeFactor(), 0.5, 0.01)
        << "the music must be lowered";
    Pass(0.5);
    EXPECT_GT(sounds[0]->Source()->VolumeFactor(), 0.9) << "the explosion is loud again once the others fade";
}

TEST_F(SoundTest, OtherSoundsAreLoweredForTheAnnouncer) {
    std::vector<Wrapper> others;
    for (const char* key : {"theme_main", "location_village", "crowd_loop"})
        others.push_back(service->Play(key));
    Wrapper line = service->Play("finish_him");
    Pass(0.3);
    EXPECT_EQ(line->Source()->VolumeFactor(), 1);
    // Music, the sounds of the location and the crowd all give way, and after 0.3 seconds less
    // than a third is left of them.
    for (const Wrapper& other : others) EXPECT_LT(other->Source()->VolumeFactor(), 0.3) << other->key;
    Pass(4);
    for (const Wrapper& other : others) EXPECT_EQ(other->Source()->VolumeFactor(), 1) << other->key;
}

TEST_F(SoundTest, ASongInTheSceneMutesTheThemeAndCountsAsMusic) {
    // The radio is heard in the scene, but it is music as well. It pushes the theme down to 0, and
    // it obeys the switch for music, not the one for sounds.
    Wrapper theme = service->Play("theme_main"), song = service->Play("theme_menu_screen_radio");
    Pass(0.5);
    EXPECT_EQ(theme->Source()->VolumeFactor(), 0);
    service->SetIsMusicEnabled(false);
    EXPECT_TRUE(song->IsMuted());
    service->SetIsMusicEnabled(true);
    service->SetIsSoundEnabled(false);
    EXPECT_FALSE(song->IsMuted());
}

TEST_F(SoundTest, EachSideIsHeardFromWhereItStands) {
    auto pan = [&](const char* key, float x) { return service->Play(key, {x, 0, 0})->Source()->Pan(); };
    EXPECT_EQ(pan("character_hit_body", 0), 0);
    EXPECT_FLOAT_EQ(pan("character_hit_body", -800), -0.4f);
    // The pan is capped at 0.4 on either side: at 3000 it is no stronger than at 800 on the other
    // side.
    EXPECT_FLOAT_EQ(pan("character_hit_body", 3000), 0.4f) << "sounds must never come from one side alone";
    EXPECT_EQ(pan("finish_him", -800), 0) << "the announcer must be in the middle";
}

TEST_F(SoundTest, OnlySoundsWithAMinDistanceAreSofterFarAway) {
    auto sound = Sound(LONG_SOUND);
    sound->SetSpatialBlend(1);
    EXPECT_EQ(service->Play(sound, {-600, 0, 0})->volumeFactor, 1);
    sound->SetMinDistance(200);
    // The factor is the minimum distance divided by the real one: 200 / 400 = 0.5. Without a
    // minimum distance, the sound above kept its full volume even at 600.
    EXPECT_FLOAT_EQ(service->Play(sound, {-400, 0, 0})->volumeFactor, 0.5f);
    sound->SetRolloffMode(1);
    // In mode 1 nothing is left at a distance of 600, where the division would still give a third.
    EXPECT_EQ(service->Play(sound, {-600, 0, 0})->volumeFactor, 0);
}

TEST_F(SoundTest, FadesInEvenStepsOfRealTime) {
    Clock::SetTimeScale(0);
    Wrapper sound = service->PlayWithFade(LONG_SOUND, 0.8f, 1);
    EXPECT_EQ(sound->Volume(), 0);
    Pass(0.5);
    // Half of the second has passed, so the volume is halfway to 0.8, although the game's time
    // stands still.
    EXPECT_NEAR(sound->Volume(), 0.4, 0.03);
    sound->Pause("");
    Pass(1);
    // A paused sound also holds its fade, so a second of pause changes nothing.
    EXPECT_NEAR(sound->Volume(), 0.4, 0.03);
    sound->Unpause("");
    Pass(2);
    // The fade ends slightly above its target: 0.816 is 1.02 times 0.8. The tolerance is so small
    // that the 0.8 that was asked for would fail here.
    EXPECT_NEAR(sound->Volume(), 0.816, 0.001);
}

TEST_F(SoundTest, FadesToSilenceFromAnyVolume) {
    Wrapper sound = service->Play(LONG_SOUND);
    // Tries many starting volumes, because a fade in steps must end at exactly 0, whether or not
    // the volume is a multiple of the step.
    for (float volume = 0.05f; volume < 1; volume += 0.05f) {
        sound->SetVolume(volume);
        service->Fade(sound, 0, 0.5f);
        Pass(0.6);
        EXPECT_EQ(sound->Volume(), 0) << "from " << volume;
    }
}

TEST_F(SoundTest, AFadeEndsWithItsSound) {
    int faded = 0;
    Wrapper sound = service->Play(LONG_SOUND);
    service->StopWithFade(sound, 1, [&] { ++faded; });
    Pass(0.2);
    // The sound is stopped in the middle of its fade. The fade must end with it, without its
    // callback, and must not lower or stop the next sound on the same source.
    service->Stop(sound);
    Frame();
    ASSERT_FALSE(sound->IsInUse());
    Wrapper next = service->Play(LONG_SOUND);
    ASSERT_EQ(next, sound) << "the same source serves again";
    Pass(2);
    EXPECT_TRUE(next->IsPlaying());
    EXPECT_EQ(next->Volume(), 1);
    EXPECT_EQ(faded, 0);

    service->StopWithFade(next, 0.5f, [&] { ++faded; });
    Pass(0.4);
    EXPECT_TRUE(next->IsPlaying());
    Pass(0.2);
    EXPECT_FALSE(next->IsInUse());
    EXPECT_EQ(faded, 1);

    next = service->Play(LONG_SOUND);
    service->StopWithFade(next, 0);
    Frame();
    EXPECT_FALSE(next->IsInUse()) << "a fade of 0 seconds must stop the sound at once";
}

TEST_F(SoundTest, IsUnmutedWhenNoReasonIsLeft) {
    Wrapper sound = service->Play(LONG_SOUND);
    // The sign says whether to mute or unmute, and the letter is the reason. B is given twice but
    // counts once, so a single Unmute for it is enough at the end.
    for (const char* step : {"+A", "+B", "+B", "-A"}) {
        service->SetMuted(sound, *step == '+', step + 1);
        EXPECT_TRUE(sound->IsMuted()) << step;
    }
    service->Unmute(sound, "B");
    EXPECT_FALSE(sound->IsMuted());
    // The reason is left in place when the sound stops, so the source has to drop it before it
    // serves again.
    service->Mute(sound, "A");
    service->Stop(sound);
    Frame();
    ASSERT_EQ(service->Play(LONG_SOUND), sound);
    EXPECT_FALSE(sound->IsMuted()) << "the next sound must not inherit reasons for muting";
}

TEST_F(SoundTest, SwitchesAndBlocksWorkTogether) {
    // Both play the same file, but only the one played by key is known as music. The bare config
    // counts as a sound effect, so each follows a different switch.
    Wrapper music = service->Play(LONG_SOUND), effect = service->Play(Sound(LONG_SOUND));
    service->SetIsSoundEnabled(false);
    EXPECT_TRUE(effect->IsMuted());
    EXPECT_FALSE(music->IsMuted());
    // True blocks all sound for the given reason. The switches keep their state underneath, though
    // IsMusicEnabled reports false during the block.
    EventDispatcher::Dispatch(ChangeSoundStateEvent(true, "advert"));
    EXPECT_TRUE(music->IsMuted());
    EXPECT_FALSE(service->IsMusicEnabled());
    // A sound that starts during the block must be muted from the beginning and is released
    // together with the others.
    Wrapper late = service->Play("theme_menu_screen");
    EXPECT_TRUE(late->IsMuted());
    EventDispatcher::Dispatch(ChangeSoundStateEvent(false, "advert"));
    EXPECT_FALSE(music->IsMuted() || late->IsMuted());
    // The end of the block must not unmute an effect that the player's switch still mutes.
    EXPECT_TRUE(effect->IsMuted());
    service->SetIsMutedGlobally(true);
    EXPECT_TRUE(music->IsMuted());
    service->SetIsMutedGlobally(false);
    EXPECT_FALSE(music->IsMuted());
    EXPECT_TRUE(effect->IsMuted());
    service->SetIsSoundEnabled(true);
    EXPECT_FALSE(effect->IsMuted()) << "the block has ended while sounds were off";
}

TEST_F(SoundTest, StartsWithTheServicesOfTheGame) {
    // Removes the service that SetUp has created, and its registrations, so that the queue has to
    // build a new one. The fixture's own reference must not be used after this.
    Scene::DestroyNow(&service->Object());
    LoomSingleton<SoundDecorator>::Reset();
    Services::Reset();
    InitializationQueue::Reset();
    bool isComplete = false;
    InitializationQueue::Instance()
        .SetOnComplete([&] { isComplete = true; })
        .AddService<SoundDecorator>(Resources::Blueprint("managers/SoundDecorator"))
        .Apply();
    // No frame has passed since Apply, so the queue must have finished within the call.
    EXPECT_TRUE(isComplete);
    Ref<SoundDecorator> started = SoundDecorator::InstanceIfExist();
    ASSERT_TRUE(started);
    EXPECT_EQ(Services::GetService<ISoundManager>().Get(), started.Get());
    EXPECT_TRUE(started->IsSoundEnabled() && started->IsMusicEnabled());
    // The queue and the services are global and would otherwise carry this service over into the
    // next test.
    InitializationQueue::Reset();
    Services::Reset();
}

}  // namespace
