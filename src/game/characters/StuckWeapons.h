#pragma once
// What sticks in a fighter. When it gets too much for his body, the oldest falls off. His legs he shakes free
// as he gets up.

#include "game/characters/CharacterEquipment.h"

class StuckWeapons {
public:
    void Add(const Ref<CharacterEquipment>& weapon, bool isInLegs) {
        if (isInLegs) return inLegs.push_back(weapon);
        std::erase(inBody, nullptr);  // the match has taken these away
        inBody.push_back(weapon);
        if (int(inBody.size()) <= most) return;
        List oldest{inBody.front()};
        inBody.erase(inBody.begin());
        Drop(oldest);
    }
    void DropFromBody() { Drop(inBody); }
    void DropFromLegs() { Drop(inLegs); }

    int most = 0;  // in his body

private:
    using List = std::vector<Ref<CharacterEquipment>>;
    static void Drop(List& weapons) {
        for (const Ref<CharacterEquipment>& weapon : std::exchange(weapons, {}))
            if (weapon) weapon->RemoveFromCharacter();
    }
    List inBody, inLegs;
};
