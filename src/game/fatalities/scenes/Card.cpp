#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// Three cards, tall as men, rise behind him. Is this one yours? It has his head.
class FatalityCard : public FatalityLastWord {
    FIELDS(FatalityCard, FatalityLastWord, cardBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float APART = 150, ONE_BY_ONE = 0.18f, GUESS = 0.7f;
        std::vector<Ref<SceneObject>> cards;
        for (float x : {-APART, 0.f, APART}) {
            cards.push_back(Leave(cardBlueprint, Remains() + Vector3(x, 0, 0)));
            Unfold(cards.back());
            AudioManager::PlayAudioWithKey("card_activation");
            co_await Seconds(ONE_BY_ONE);
        }
        co_await Seconds(GUESS);
        co_await Reveal(cards[1]);
    }

private:
    Routine Reveal(Ref<SceneObject> card) {
        constexpr float HALF = 0.14f, FACE_HEIGHT = 64;
        if (!card) co_return;
        auto narrow = [card](float width) { card->SetLocalScale({width, 1, 1}); };
        AudioManager::PlayAudioWithKey("ability_card_turn");
        Tween::To(card, HALF, narrow, 1.f, 0.02f).SetEase(Ease::InQuad);
        co_await Seconds(HALF);
        card->Get<Picture>()->ShowPart("back", false);
        card->Get<Picture>()->ShowPart("front", true);
        Wear(card, TakeHead(), {-6, FACE_HEIGHT, 0}, 1);
        Tween::To(card, HALF, narrow, 0.02f, 1.f).SetEase(Ease::OutBack);
        co_await Seconds(HALF);
        AudioManager::PlayAudioWithKey("magician_upgraded_brutality_boom");
        Effect(AssetLink("effects/SmallMagic"), nullptr, card->Position() + Vector3(0, 190, 0));
    }

    Ref<SceneObject> cardBlueprint;
};
REGISTER(FatalityCard)
