#include "game/fatalities/LastWord.h"

// A stone falls on him: the one out of which the sword was pulled. It has it back, and is content.
class FatalitySword : public FatalityLastWord {
    FIELDS(FatalitySword, FatalityLastWord, stoneBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float UNDER_IT = 0.4f;
        After(UNDER_IT, [this, blow] { PutAway(blow); });
        co_await Drop(Leave(stoneBlueprint, Remains()));
    }

private:
    Ref<SceneObject> stoneBlueprint;
};
REGISTER(FatalitySword)
