#pragma once
// Game settings that an A/B test can change. There is one global object per type. The manifest of the tests
// refers to the object's members by name, ignoring case. Members that the manifest doesn't mention keep their
// defaults.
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
    static inline const bool isRegistered =
        (AbTestObjects().push_back({&ClassOf<T>, &object, [](void* o) { *static_cast<T*>(o) = T{}; }}), true);
};

template <class T>
T& AbTestData() {
    (void)AbTestSlot<T>::isRegistered;  // registers T at the start of the program
    return AbTestSlot<T>::object;
}
