// Special idle animations of two fighters: a card trick, and eyes that catch fire.

#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "game/world/EffectsManager.h"
#include "utils/AssetLink.h"

// Lets skeleton events and animation starts time two cosmetic tricks, while the code picks cards
// and switches objects on and off. Card objects are created once on wake, refilled by each deal,
// and shrunk by a delayed routine after an animation other than "idle" starts on track 0. Flip
// events count while areCardsVisible is set, and isWin, written by a flip, later tells the routine
// which effect to show. The burning eyes keep no state of their own: events and animation starts
// just switch one object.
ENUM(MagicianCardType, None = 0, Blue = 1, Green = 2, Red = 3)

struct MagicianCardsTypeInfo {
    MagicianCardType cardType = MagicianCardType::None;
    AssetLink effect;            // shown when such a card vanishes after a win
    std::string cardSpriteName;  // its face
    RECORD(MagicianCardsTypeInfo, cardType, effect, cardSpriteName)
};

struct MagicianCardsInfo {
    Ref<SceneObject> cardParent, shirtParent;  // of the card, and of its back
    RECORD(MagicianCardsInfo, cardParent, shirtParent)
};

// One reusable card. HideCard leaves the object alive at scale 0, and the next InitCardAndShow
// gives it a new type and face.
class MagicianUpgradedIdleCard : public Component {
public:
    FIELDS(MagicianUpgradedIdleCard, Component, cardSprite, face)
    MagicianCardType CardType() const { return cardType; }

    void InitCardAndShow(const MagicianCardsTypeInfo& info) {
        cardType = info.cardType;
        // The old face must be hidden before its name is overwritten, or two faces would show at
        // once after the second deal.
        cardSprite->ShowPart(face, false);
        face = info.cardSpriteName;
        cardSprite->ShowPart(face, true);
        ScaleTo(1);
    }
    void HideCard() { ScaleTo(0); }

private:
    // Starts from the scale at the time of the call. Deal sets it to 0 first, so the card grows;
    // HideCard shrinks it from whatever size it has reached.
    void ScaleTo(float size) {
        constexpr float SECONDS = 0.5f;
        Tween::To(
            this, SECONDS, [this](Vector3 scale) { Object().SetLocalScale(scale); }, Object().LocalScale(),
            Vector3(size));
    }

    Ref<Picture> cardSprite;
    // Has to name the part that is visible at the start, because InitCardAndShow hides no other.
    std::string face;  // visible part of the drawing
    MagicianCardType cardType = MagicianCardType::None;
};

// On the same object as the skeleton. Deals five cards, of which the first three match, and flips the other
// two: the magician wins if all match.
class MagicianUpgradedIdleAnimationController : public Component {
public:
    FIELDS(MagicianUpgradedIdleAnimationController, Component, eventSpawn2, eventRotate4, eventRotate5,
           cardsTypeInfo, cardsInfo, cardBlueprint, shirtBlueprint, hideCardsDelay, explosionEffect)

    void OnWake() override {
        // Without cards, the size check in EventCame ignores every event, so the trick is simply
        // switched off.
        if (!cardBlueprint) return;
        // Card and back are added in pairs, so one index is valid in both lists.
        for (const MagicianCardsInfo& place : cardsInfo) {
            currentCards.push_back(Scene::Instantiate(cardBlueprint, place.cardParent));
            currentCards.back()->Object().SetActive(false);
            currentShirts.push_back(Scene::Instantiate(shirtBlueprint, place.shirtParent));
            currentShirts.back()->SetActive(false);
        }
    }
    void OnEnable() override {
        Subscribe(Get<Skeleton>()->OnEvent, &MagicianUpgradedIdleAnimationController::EventCame);
        Subscribe(Get<Skeleton>()->OnStart, &MagicianUpgradedIdleAnimationController::AnimationStarted);
    }

private:
    // Indices into currentCards, counted from 0. CARDS follows 4 and is therefore 5, the number of
    // places the trick needs.
    enum { THIRD_CARD = 2, FOURTH_CARD = 3, FIFTH_CARD = 4, CARDS };

    void EventCame(const std::string& name) {
        // Protects the fixed indices below and the random choice in Deal, which needs at least one
        // type.
        if (currentCards.size() < CARDS || cardsTypeInfo.empty()) return;
        if (name == eventSpawn2) Deal();
        if (!areCardsVisible) return;
        if (name == eventRotate4) {
            currentShirts[FOURTH_CARD]->SetActive(false);
            // The first three cards are equal, so comparing with the third is enough. A mismatch
            // loses at once; after a match nothing is played and the fifth card decides.
            if (!AreMatching(THIRD_CARD, FOURTH_CARD)) SetResultAnimation(false);
        }
        if (name == eventRotate5) {
            currentShirts[FIFTH_CARD]->SetActive(false);
            SetResultAnimation(AreMatching(FOURTH_CARD, FIFTH_CARD));
        }
    }

    void Deal() {
        // Drawn separately for each of the two cards. If there are other types, five cards match
        // in 0.75 * 0.75, or about 56%, of deals.
        constexpr float MATCHING = 0.75f;  // chance that the fourth card matches, and also the fifth
        RandomSource& random = CosmeticRandom();
        const MagicianCardsTypeInfo& trick = random.Element(cardsTypeInfo);
        // Stays empty if all entries have the same type. Then each card matches, and
        // random.Element is not called on an empty list.
        std::vector<MagicianCardsTypeInfo> others;
        for (const MagicianCardsTypeInfo& one : cardsTypeInfo)
            if (one.cardType != trick.cardType) others.push_back(one);
        for (std::size_t i = 0; i < currentCards.size(); ++i) {
            const bool isMatching = i <= THIRD_CARD || others.empty() || random.Chance(MATCHING);
            currentCards[i]->Object().SetActive(true);
            // A card from an earlier deal may still have some size, so growth is made to start at
            // zero.
            currentCards[i]->Object().SetLocalScale(Vector3(0));
            currentCards[i]->InitCardAndShow(isMatching ? trick : random.Element(others));
            // The last two cards already have their faces under the backs; a flip just removes the
            // back.
            currentShirts[i]->SetActive(i > THIRD_CARD);
        }
        areCardsVisible = true;
        isWin = false;
    }

    bool AreMatching(int one, int other) const {
        return currentCards[std::size_t(one)]->CardType() == currentCards[std::size_t(other)]->CardType();
    }

    void SetResultAnimation(bool hasWon) {
        constexpr float RESULT_SECONDS = 1.7f;
        // Set before Play, because the start of "win" or "lose" leads to HideCards, which reads
        // it.
        isWin = hasWon;
        Get<Skeleton>()->Play(0, isWin ? "win" : "lose", true);
        Get<Skeleton>()->Queue(0, "idle", true, RESULT_SECONDS);
    }

    // The trick is over as soon as another animation replaces "idle".
    void AnimationStarted(TrackEntry* entry) {
        // The result animation counts as a replacement too, so a flip that ends the trick also
        // starts the hiding. The flag stays set during the delay, so IsRunning is needed to
        // prevent a second routine.
        if (entry->Track() == 0 && entry->Animation() != "idle" && areCardsVisible && !hiding.IsRunning())
            hiding = StartRoutine(HideCards());
    }

    Routine HideCards() {
        constexpr float EFFECT_SECONDS = 2;
        co_await Seconds(hideCardsDelay);
        // From here on flips are ignored and further animation starts have no effect until the
        // next deal.
        areCardsVisible = false;
        for (std::size_t i = 0; i < currentCards.size(); ++i) {
            const Ref<MagicianUpgradedIdleCard>& card = currentCards[i];
            card->HideCard();
            currentShirts[i]->SetActive(false);
            // If the trick is interrupted before a result, isWin is still false from Deal, and the
            // cards vanish as after a loss.
            const AssetLink& effect = isWin ? InfoOf(card->CardType()).effect : explosionEffect;
            if (Ref<SceneObject> blueprint = effect.IsEmpty() ? nullptr : effect.GetAsset())
                EffectsManager::Instance()->CreateEffect(blueprint, card->Object().Parent(), card->Position(),
                                                         EFFECT_SECONDS, true);
        }
    }

    // The type must be in cardsTypeInfo, as the result of the search is not checked. Dealt cards
    // meet this, because Deal takes them from that list. If several entries share a type, the
    // first one supplies the effect.
    const MagicianCardsTypeInfo& InfoOf(MagicianCardType type) const {
        return *std::find_if(cardsTypeInfo.begin(), cardsTypeInfo.end(),
                             [type](const MagicianCardsTypeInfo& one) { return one.cardType == type; });
    }

    std::string eventSpawn2, eventRotate4, eventRotate5;  // events: deal, flip fourth, flip fifth card
    std::vector<MagicianCardsTypeInfo> cardsTypeInfo;
    std::vector<MagicianCardsInfo> cardsInfo;
    Ref<MagicianUpgradedIdleCard> cardBlueprint;
    Ref<SceneObject> shirtBlueprint;
    // Seconds between the start of the other animation and the shrinking.
    float hideCardsDelay = 0.3f;
    AssetLink explosionEffect;  // shown when cards vanish after a loss

    std::vector<Ref<MagicianUpgradedIdleCard>> currentCards;
    std::vector<Ref<SceneObject>> currentShirts;
    bool areCardsVisible = false, isWin = false;
    RoutineHandle hiding;
};

// The cat on a fighter's hat: its eyes burn between two events of its "idle" animation.
class NekoBurningEyesController : public Component {
public:
    FIELDS(NekoBurningEyesController, Component, nekoAnimation, burningEyes)
    void OnEnable() override {
        Subscribe(nekoAnimation->OnEvent, &NekoBurningEyesController::EventCame);
        Subscribe(nekoAnimation->OnStart, &NekoBurningEyesController::AnimationStarted);
    }

private:
    void EventCame(const std::string& name) {
        if (name == "Fire_eyes") burningEyes->SetActive(true);
        if (name == "Stop_fire_eyes") burningEyes->SetActive(false);
    }
    void AnimationStarted(TrackEntry* entry) {
        // An animation cut off between the two events never sends the second one, so a new start
        // on the main track puts the fire out. Starts on other tracks leave it burning.
        if (entry->Track() == 0) burningEyes->SetActive(false);
    }

    Ref<Skeleton> nekoAnimation;
    Ref<SceneObject> burningEyes;
};

REGISTER(MagicianUpgradedIdleCard)
REGISTER(MagicianUpgradedIdleAnimationController)
REGISTER(NekoBurningEyesController)
