/*
 * Plays a magic trick with three cards once the base class hands over in LastWord. The cards are
 * addressed by index, not by place, so the two calls of Swap decide where the rabbit, the head and
 * the leg turn up. Swap and Reveal are awaited, so one move is over before the next begins.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// Three cards as tall as men rise in front of the victim. He disappears, and they change places. One shows a
// rabbit, one his head, and one his leg: the magician has used the saw as well.
class FatalityCard : public FatalityLastWord {
    FIELDS(FatalityCard, FatalityLastWord, cardBlueprint, rabbitBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float APART = 134, ONE_BY_ONE = 0.1f, RISEN = 0.2f, GUESS = 0.1f, MIDDLE = 100,
                        EMBARRASSED = 0.4f, JUMPS = 0.1f, NEAR = 150;
        constexpr int ON_CARD = 63;
        std::vector<Ref<SceneObject>> cards;
        // The order is middle, left, right, so cards[0] rises at the victim's own place and covers
        // him first.
        for (float x : {0.f, -APART, APART}) {
            cards.push_back(LeaveProp(cardBlueprint, Remains() + Vector3(x, 0, 0)));
            Unfold(cards.back());
            Sounds::PlayAudioWithKey("card_activation");
            co_await Seconds(ONE_BY_ONE);
        }
        co_await Seconds(RISEN);
        Effect("effects/SmallMagic", Remains() + Vector3(0, MIDDLE, 0));
        HideBody();
        co_await Swap(cards[0], cards[1]);
        // Now cards[0] is on the left, cards[2] in the middle and cards[1] on the right.
        co_await Swap(cards[1], cards[2]);
        co_await Seconds(GUESS);
        Ref<SceneObject> rabbit = LeaveProp(rabbitBlueprint, Remains());
        co_await Reveal(cards[1], rabbit, {0, 34, 0});
        Sounds::PlayAudioWithKey("no_money");
        co_await Seconds(EMBARRASSED);
        Ref<SceneObject> head = TakeHead(), leg = CutOut("thigh_r");
        if (leg) Renderer::SetOrderRecursively(*leg, ON_CARD);
        // The leg is cut out together with the head but shown later, so it stays hidden until its
        // own Reveal.
        if (leg) leg->SetActive(false);
        co_await Reveal(cards[0], head, {-6, 64, 0});
        Sounds::PlayAudioWithKey("magician_upgraded_brutality_boom");
        Effect("effects/SmallMagic", cards[0]->Position() + Vector3(0, 190, 0));
        co_await Seconds(EMBARRASSED);
        EndSoon();
        co_await Reveal(cards[2], leg, {-6, 146, 0}, -90);
        Sounds::PlayAudioWithKey("no_money");
        if (!rabbit) co_return;
        // Freed from the card before it jumps, so that it moves in the scene and not with the
        // card.
        rabbit->SetParent(cards[1]->Parent());
        co_await Toss(rabbit, FloorAt(rabbit->Position().x), 0, 0, JUMPS);
        co_await HopIntoView(rabbit, NEAR);
    }

private:
    // The two cards change places; `one` jumps over the other.
    Routine Swap(Ref<SceneObject> one, Ref<SceneObject> other) {
        constexpr float SECONDS = 0.2f, HIGH = 50;
        if (!one || !other) co_return;
        // Both places are read before either card moves, since each is the other's target.
        const Vector3 from = one->Position(), to = other->Position();
        Sounds::PlayAudioWithKey("ability_card_turn");
        StartRoutine(MoveTo(other, from, SECONDS));
        co_await Toss(one, to, HIGH, 0, SECONDS);
    }
    Routine Reveal(Ref<SceneObject> card, Ref<SceneObject> who, Vector3 place, float angle = 0) {
        constexpr float HALF = 0.14f;
        if (!card) co_return;
        if (who) who->SetActive(false);
        auto narrow = [card](float width) { card->SetLocalScale({width, 1, 1}); };
        Sounds::PlayAudioWithKey("ability_card_turn");
        Tween::To(card, HALF, narrow, 1.f, 0.02f).SetEase(Ease::InQuad);
        co_await Seconds(HALF);
        // The faces change after 0.14 seconds, when the card is just 0.02 wide, so the switch
        // hardly shows, and `who` appears at the same moment. With a null `who` the card turns all
        // the same.
        card->Get<Picture>()->ShowPart("back", false);
        card->Get<Picture>()->ShowPart("front", true);
        if (who) who->SetActive(true);
        Wear(card, who, place, 1);
        if (who) who->SetLocalAngle(angle);
        Tween::To(card, HALF, narrow, 0.02f, 1.f).SetEase(Ease::OutBack);
        co_await Seconds(HALF);
    }

    Ref<SceneObject> cardBlueprint, rabbitBlueprint;
};
REGISTER(FatalityCard)
