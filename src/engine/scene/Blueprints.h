#pragma once
// Reads blueprints and what links in content mean. Only the files of this folder use it.

#include "engine/scene/Resources.h"

// Reads members of objects, components and settings.
class ContentReader : public Reader {
public:
    using Reader::Reader;
    ~ContentReader() override;  // counts the complaints
    Ref<SceneObject> ObjectNamed(const std::string& link) override;

    SceneObject* top = nullptr;  // what links without "@" are looked for in
    std::string topName;         // as the file calls it
};

namespace Blueprints {
void Clear();
}

// What was wrong in the content so far.
int& ContentComplaints();
