#pragma once
// Settings of the game that an A/B test (here: a test in the field) may change. There is one object of each
// type; its members have the names by which a manifest calls them, whatever the case, and their defaults hold
// until one does.
//
//     struct Waves { float height = 3; RECORD(Waves, height) };
//     AbTestData<Waves>().height

#include "engine/core/Class.h"

struct AbTestObject {
    const ClassInfo& (*type)();
    void* object;
    void (*reset)(void* object);
};
std::vector<AbTestObject>& AbTestObjects();

template <class T>
struct AbTestSlot {
    static inline T object;
    static inline const bool isKnown =
        (AbTestObjects().push_back({&ClassOf<T>, &object, [](void* o) { *static_cast<T*>(o) = T{}; }}), true);
};

template <class T>
T& AbTestData() {
    (void)AbTestSlot<T>::isKnown;  // known from the program's start on
    return AbTestSlot<T>::object;
}
