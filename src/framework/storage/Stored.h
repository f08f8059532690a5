#pragma once
// Declares a getter and a setter for a value of the player's data, in one line of a class:
//
//     STORED(Int, int, BirdsKilled, "birds_killed", 0)     // BirdsKilled(), SetBirdsKilled(int)

#include "framework/storage/CustomPlayerPrefs.h"

#define STORED(KIND, TYPE, NAME, KEY, DEFAULT)             \
    TYPE NAME() const {                                    \
        return CustomPlayerPrefs::Get##KIND(KEY, DEFAULT); \
    }                                                      \
    void Set##NAME(TYPE value) {                           \
        CustomPlayerPrefs::Set##KIND(KEY, value);          \
    }

#define STORED_OBJECT(TYPE, NAME, KEY)                       \
    TYPE NAME() const {                                      \
        return CustomPlayerPrefs::GetObjectValue<TYPE>(KEY); \
    }                                                        \
    void Set##NAME(const TYPE& value) {                      \
        CustomPlayerPrefs::SetObjectValue(KEY, value);       \
    }
