/*
 * Gives each object an id of slot and generation, which a Ref compares with the table. Creation
 * makes the slot's generation odd, and InvalidateRefs makes it even and frees the slot for reuse.
 */
#include "engine/core/Ref.h"

#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <vector>

namespace {

// Slot 0 is never given out, as id 0 means no object.
std::uint32_t usedSlots = 1;

std::vector<std::uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<std::uint32_t>;  // outlives every static object
    return *slots;
}

std::mutex& SlotsLock() {
    static auto* lock = new std::mutex;
    return *lock;
}

}  // namespace

void ThrowEmptyReference(bool wasThere) {
    throw EmptyReference(wasThere ? "a reference to a destroyed object was used"
                                  : "an empty reference was used");
}

std::uint32_t Referable::generations[MAX_OBJECTS];

Referable::Referable() {
    std::lock_guard lock(SlotsLock());
    std::uint32_t slot;
    if (auto& free = FreeSlots(); !free.empty()) {
        slot = free.back();
        free.pop_back();
    } else if (usedSlots < MAX_OBJECTS) {
        slot = usedSlots++;
    } else {
        std::fprintf(stderr, "The game has more than %u objects at once and can't go on\n", MAX_OBJECTS - 1);
        std::abort();
    }
    // A slot's first object gets generation 1; its end makes that 2, and the next object gets 3.
    objectId = ObjectId(slot) << 32 | std::atomic_ref(generations[slot]).fetch_add(1) + 1;
}

Referable::~Referable() {
    InvalidateRefs();
}

void Referable::InvalidateRefs() {
    std::lock_guard lock(SlotsLock());
    // The destructor comes here again after an earlier call; freeing the slot twice would give it
    // to two objects.
    if (!IsAlive(objectId)) return;
    std::atomic_ref(generations[objectId >> 32]).fetch_add(1);
    FreeSlots().push_back(std::uint32_t(objectId >> 32));
}
