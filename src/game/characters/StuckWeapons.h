#pragma once
// Weapons stuck in a fighter. If there are too many in his body, the oldest falls off. Those in his legs fall
// off when he gets up.

#include "game/characters/CharacterEquipment.h"

class StuckWeapons {
public:
    void Add(const Ref<CharacterEquipment>& weapon, bool isInLegs) {
        if (isInLegs) return inLegs.push_back(weapon);
        std::erase(inBody, nullptr);  // already destroyed by the match
        inBody.push_back(weapon);
        if (int(inBody.size()) <= most) return;
        List oldest{inBody.front()};
        inBody.erase(inBody.begin());
        Drop(oldest);
    }
    void DropFromBody() { Drop(inBody); }
    void DropFromLegs() { Drop(inLegs); }

    int most = 0;  // maximum number in the body

private:
    using List = std::vector<Ref<CharacterEquipment>>;
    static void Drop(List& weapons) {
        for (const Ref<CharacterEquipment>& weapon : std::exchange(weapons, {}))
            if (weapon) weapon->RemoveFromCharacter();
    }
    List inBody, inLegs;
};
