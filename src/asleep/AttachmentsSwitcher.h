#pragma once
// Picks the picture of a weapon that a skeleton draws: a part of its drawing, shown in one of its slots.

#include "engine/skeleton/Skeleton.h"

class AttachmentsSwitcher : public Component {
public:
    FIELDS(AttachmentsSwitcher, Component, slot, attachment)

    void OnWake() override { SetAttachment(); }
    void SetAttachment();  // "" leaves what is there
    std::vector<std::string> GetAttachments() const;
    Rect Bounds() const { return Get<Skeleton>()->Bounds(); }
    std::string slot = "weapon", attachment;
};
