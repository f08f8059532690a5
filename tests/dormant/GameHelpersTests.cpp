// Helpers that depend on the game's own classes.

#include "dormant/AttachmentsSwitcher.h"
#include "dormant/Chapters.h"
#include "dormant/ParticleSystemColor.h"
#include "engine/SceneTest.h"

using testing::Contains;

class GameHelpersTest : public SceneTest {};

TEST_F(GameHelpersTest, ChaptersAreReadAsTheyStand) {
    // One reader serves both inputs, so its count of complaints at the end covers the conditions
    // as well as the level sequences.
    Reader reader("chapters");
    AccessCharactersInfo access;
    ClassOf<AccessCharactersInfo>().Read(&access, ParseJson(R"({"conditions": [
        {"name": "later", "condition": {"type": "Chapter",
            "chapterAccessCondition": {"numberChapter": 2, "characters": ["RobinHood"]}}}]})"),
                                         reader);
    EXPECT_EQ(access.conditions.at(0).condition.AccessCondition().numberChapter, 2);

    LevelSequencesData sequences;
    ClassOf<LevelSequencesData>().Read(&sequences, ParseJson(R"({"levelSequenceData": {
        "Chapter3": {"sequenceElements": [{"enemyName": "Magician", "specialLevelType": "Boss"}]}}})"),
                                       reader);
    EXPECT_EQ(reader.Complaints(), 0);
    EXPECT_EQ(sequences.GetLevelSequenceData(ChapterType::Chapter3)->sequenceElements.at(0).enemyName,
              CharacterNameType::Magician);
    // Chapter4 isn't in the JSON. Looking it up gives an empty result, not a default entry, so
    // callers have to test the result before using it.
    EXPECT_FALSE(sequences.GetLevelSequenceData(ChapterType::Chapter4));
}

TEST_F(GameHelpersTest, ASkeletonShowsTheAttachmentThatIsAskedFor) {
    const Ref<SceneObject> puppet = Scene::Create("puppet");
    const Ref<Skeleton> skeleton = puppet->Add<Skeleton>();
    skeleton->SetUp("", "", "figures/RobinHood");
    const Ref<AttachmentsSwitcher> switcher = puppet->Add<AttachmentsSwitcher>();
    ASSERT_THAT(switcher->GetAttachments(), Contains("head"));
    // SetAttachment takes no arguments. The two fields are its input, so both are filled in before
    // the call.
    switcher->slot = "hand_r";
    switcher->attachment = "head";
    switcher->SetAttachment();
    EXPECT_EQ(skeleton->ShownInSlot(skeleton->Slot("hand_r")), "head");
}

TEST_F(GameHelpersTest, OneColourForAllEffects) {
    const Ref<SceneObject> tree = Scene::Create("tree");
    const Ref<ParticleSystemColor> colour = tree->Add<ParticleSystemColor>();
    // Opaque white is the colour before any SetColor, even when there is no effect below the
    // object.
    EXPECT_EQ(colour->Color(), Color(1, 1, 1, 1));
    const Ref<SceneObject> late = Scene::Create("leaf", tree);
    // The leaf is inactive and joins the tree after the colour component. SetColor must still
    // reach it, so a search that skips inactive children, or a list gathered once when the
    // component is added, would fail here.
    late->SetActive(false);
    const auto leaf = late->Add<ParticleEffect>();
    colour->SetColor({1, 0, 0, 1});
    EXPECT_EQ(leaf->Tint(), Color(1, 0, 0, 1));
}
