// Sound categories, the buffer for long sounds, and copies of sound files that the device itself plays.

#include "dormant/sound/IndependentSound.h"
#include "dormant/sound/SoundsManager.h"
#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"
#include "utils/ObjectPool.h"

using testing::ElementsAre;

namespace {

class SoundsTest : public SceneTest {
protected:
    SoundsTest() {
        // Audio and the pool manager are ready before the SoundsManager is instantiated, since it
        // plays through pooled copies of the two sound objects.
        ResetSingletons();
        Resources::SetRoot("assets");
        Audio::Start(true);
        Scene::Create("pools")->Add<PoolManager>();
        Ref<SceneObject> made = Scene::Instantiate(Resources::MakeBlueprint(ParseJson(R"({"children": [
            {"name": "simple", "active": false, "components": [{"component": "SingleSoundObject"}]},
            {"name": "streaming", "active": false, "components": [{"component": "StreamingSoundObject"}]}],
            "components": [{"component": "SoundsManager",
                "SimpleSoundBlueprint": "simple", "StreamingSoundBlueprint": "streaming", "AudioCategories": [
                {"Name": "all", "volume": 0.5},
                {"Name": "voices", "volume": 0.5, "parentCategoryName": "all", "AudioItems": [
                    {"Name": "turns", "SubItemPickMode": "Sequence", "MinTimeBetweenPlays": 0, "subItems": [
                        {"clip": "button"}, {"clip": "coins_changing"}, {"clip": "gift_chest"}]},
                    {"Name": "chance", "MinTimeBetweenPlays": 0, "subItems": [
                        {"clip": "button"}, {"clip": "gift_chest"}]},
                    {"Name": "two", "MaxInstanceCount": 2, "subItems": [
                        {"clip": "gift_chest", "PitchShift": 12, "Pan2D": 0.5}]},
                    {"Name": "bird", "SoundSettingsOverride": {"spatialBlend": 1, "minDistance": 100},
                        "subItems": [{"clip": "gift_chest"}]},
                    {"Name": "late", "Delay": 1, "subItems": [{"clip": "gift_chest"}]},
                    {"Name": "song", "subItems": [
                        {"clipref": "StreamingAssets/sounds/files/theme_main.ogg", "FadeOut": 0.5}]}]}]}]})")));
        manager = made->Get<SoundsManager>();
    }
    ~SoundsTest() override { Audio::Stop(); }
    // Moves the audio on by the same step as the scene. The function in SceneTest moves only the
    // scene, so sounds would never end.
    static void Frame() {
        SceneTest::Frame();
        Audio::Step(Clock::STEP);
    }
    // Repeated here because static functions aren't virtual: the inherited Pass would go on
    // calling the Frame of SceneTest. A part of a step counts as a whole frame.
    static void Pass(double seconds) {
        for (int i = 0; i < seconds / Clock::STEP; ++i) Frame();
    }
    Ref<SoundsManager> manager;
};

TEST_F(SoundsTest, ItemsChooseLimitAndFadeTheirClips) {
    std::vector<std::string> order;
    for (int i = 0; i < 4; ++i) order.push_back(manager->Play("turns", Vector3(0))->SubItem()->Name());
    // The item plays its three clips in sequence, so the fourth play is the first clip again.
    EXPECT_EQ(order[0], order[3]);
    EXPECT_NE(order[0], order[1]);
    EXPECT_NE(order[1], order[2]);

    std::string last;
    for (int i = 0; i < 30; ++i) {
        Ref<SoundObject> sound = manager->Play("chance", Vector3(0));
        // The exchange gives the previous name and stores the new one. With two clips, never
        // repeating means strict alternation; independent choices would pass all 30 rounds only
        // about once in 2 to the power of 29 runs.
        EXPECT_NE(std::exchange(last, sound->SubItem()->Name()), sound->SubItem()->Name());
        sound->Stop();
    }

    Pass(1);
    Ref<SoundObject> first = manager->Play("two", Vector3(0));
    Frame();
    // The volume of the category, 0.5, is multiplied by the 0.5 of its parent. Twelve semitones
    // are an octave, which doubles the pitch.
    EXPECT_FLOAT_EQ(first->TotalVolume(), 0.25f);
    EXPECT_FLOAT_EQ(first->Get<AudioSource>()->Pitch(), 2);
    EXPECT_EQ(first->Get<AudioSource>()->Pan(), 0.5f);
    EXPECT_FALSE(manager->Play("two", Vector3(0))) << "too soon after the last one";
    Pass(0.1);
    manager->Play("two", Vector3(0));
    Pass(0.1);
    // The item allows two instances, so this third one stops the oldest. The refused play above
    // never counted.
    manager->Play("two", Vector3(0));
    EXPECT_EQ(manager->GetPlayingAudioObjects("two").size(), 2u);
    EXPECT_FALSE(first->IsPlaying());
    manager->Play("late", Vector3(0));  // paused during its delay
    // Pausing the parent category also pauses the voices below it. The pause is known by the name
    // "menu", and the same name is given to lift it.
    manager->PauseCategory("all", "menu");
    EXPECT_FALSE(manager->IsPlaying("two"));
    manager->PauseAllSounds(false, "menu");
    Frame();
    EXPECT_TRUE(manager->IsPlaying("two"));
    // Long enough for the delayed sound too, which has a second to wait before it starts.
    Pass(5);
    EXPECT_TRUE(manager->GetPlayingAudioObjects("", true).empty())
        << "all sounds have ended, and are back in the pool";
}

TEST_F(SoundsTest, DistantSoundsAreSofter) {
    Ref<SceneObject> listener = Scene::Create("camera");
    listener->Add<Camera>();
    listener->SetPosition({0, 0, -500});
    Ref<AudioSource> bird = manager->Play("bird", Vector3(400, 0, 0))->Get<AudioSource>();
    // The minimum distance of 100 divided by the 400 between bird and camera gives 0.25. Only the
    // distance in the plane counts: with the 500 in depth it would be about 640, and the factor
    // about 0.16.
    EXPECT_EQ(bird->VolumeFactor(), 0.25f);
    listener->SetPosition({200, 0, -500});
    // The factor follows the camera only when a frame runs. At a distance of 200 it is 100 / 200,
    // or 0.5.
    Frame();
    EXPECT_EQ(bird->VolumeFactor(), 0.5f);
}

TEST_F(SoundsTest, LongSoundsStayBufferedWhileTheyPlay) {
    Ref<SceneObject> ear = Scene::Create("ear");
    ear->Add<Camera>();
    Ref<SoundObject> song = manager->PlayMusic("song");
    ASSERT_TRUE(song);
    Pass(0.1);
    EXPECT_TRUE(song->Get<AudioSource>()->IsPlaying());
    StreamingAudioBuffer& buffer = manager->StreamingBuffer();
    int heard = 0;
    // A loaded clip counts 1 and a failed one 100, so a single number tells both apart: 102 at the
    // end means two loaded and one failed.
    const auto hear = [&](const Ref<AudioClip>& clip) { heard += clip ? 1 : 100; };
    buffer.LoadClip("other", "Assets/StreamingAssets/sounds/files/theme_menu_screen.ogg", hear);
    // Asked for again before the first request is done. Both callers must get their answer.
    buffer.LoadClip("other", "Assets/StreamingAssets/sounds/files/theme_menu_screen.ogg", hear);
    Pass(0.1);
    EXPECT_EQ(heard, 2);
    const float both = buffer.CurrentBufferSize();
    // Drops the clip that nobody plays and keeps the song, so the size shrinks but not to zero.
    buffer.UnloadAssets();
    EXPECT_FALSE(buffer.IsCached("other"));
    EXPECT_TRUE(buffer.IsCached("theme_main"));
    EXPECT_LT(buffer.CurrentBufferSize(), both);
    EXPECT_GT(buffer.CurrentBufferSize(), 0);

    EXPECT_TRUE(manager->StopMusic(0.5f));
    Pass(0.2);
    // The fade lasts 0.5 seconds, so after 0.2 the song still plays, and after 0.7 it has stopped.
    EXPECT_TRUE(song->IsPlaying());
    Pass(0.5);
    EXPECT_FALSE(song->IsPlaying());
    buffer.LoadClip("none", "StreamingAssets/none.ogg", hear);
    Pass(0.1);
    EXPECT_EQ(heard, 102);
    // A failed load leaves nothing in the cache, just one error in the log.
    EXPECT_FALSE(buffer.IsCached("none"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SoundsTest, TheDeviceGetsACopyThatIsMadeOnce) {
    TemporaryFolder folder;
    const std::string source = folder / "source.wav", copy = folder / "copy.wav";
    using namespace ZQIndependentSound;
    // The folder is dropped and the extension replaced by wav.
    EXPECT_EQ(GetFileNameWithExtension("Sounds/intro.ogg"), "intro.wav");
    EXPECT_FALSE(TryCopyFileToPersistentStorage(source, copy));
    EXPECT_THAT(TakeErrors(), ElementsAre("UWR Error: " + source + " can't be read"));
    Files::WriteAtomically(source, "a sound");
    EXPECT_TRUE(TryCopyFileToPersistentStorage(source, copy));
    Files::Delete(source);
    // Succeeds without the source because the copy is already there. It also means that a changed
    // source would not replace an existing copy.
    EXPECT_TRUE(TryCopyFileToPersistentStorage(source, copy));
    EXPECT_EQ(Files::Read(copy), "a sound");
}

}  // namespace
