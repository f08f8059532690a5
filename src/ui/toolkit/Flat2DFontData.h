#pragma once
// A font that a language can use, identified only by the name of its file.

#include "engine/scene/Resources.h"

class Flat2DFontData : public SettingsAsset {
public:
    static void Describe(Class<Flat2DFontData>& c) { c.Extends<SettingsAsset>(); }
};
