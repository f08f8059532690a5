#pragma once
// Internal to engine/scene: reads blueprints, and resolves links in content.

#include "engine/scene/Resources.h"

// The reader for blueprints and settings: it also resolves links.
class ContentReader : public Reader {
public:
    using Reader::Reader;
    Ref<SceneObject> ResolveLink(const std::string& link) override;

    // Reads the members of `fields` into an object of class `type`. Exceptions are reported as complaints,
    // too.
    void ReadFields(const ClassInfo& type, Referable& object, const Json& fields);

    SceneObject* top = nullptr;  // top object of the blueprint: links without "@" are looked up in it
    std::string topName;         // its name in this file; a blueprint that copies the file may rename it
};

// Reads a JSON file of the content. If it is missing or damaged, reports that and returns null.
Json ReadContent(const std::string& file);

namespace Blueprints {
void Clear();
}
