#pragma once
// Reads blueprints and what links in content mean. Only the files of this folder use it.

#include "engine/scene/Resources.h"

// Reads members of objects, components and settings.
class ContentReader : public Reader {
public:
    using Reader::Reader;
    Ref<SceneObject> ObjectNamed(const std::string& link) override;

    // Fills the fields of an object of that class; whatever goes wrong is a complaint.
    void ReadFields(const ClassInfo& type, Referable& object, const Json& fields);

    SceneObject* top = nullptr;  // what links without "@" are looked for in
    std::string topName;         // as the file calls it
};

// The content of a file that must be there. Null after a complaint.
Json ReadContent(const std::string& file);

namespace Blueprints {
void Clear();
}
