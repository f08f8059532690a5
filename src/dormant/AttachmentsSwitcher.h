#pragma once
// Chooses the weapon that a skeleton shows: a part of the skeleton's drawing, in one of its slots.

#include "engine/skeleton/Skeleton.h"

class AttachmentsSwitcher : public Component {
public:
    FIELDS(AttachmentsSwitcher, Component, slot, attachment)

    void OnWake() override { SetAttachment(); }
    void SetAttachment();  // does nothing if the attachment is ""
    std::vector<std::string> GetAttachments() const;
    Rect Bounds() const { return Get<Skeleton>()->Bounds(); }
    std::string slot = "weapon", attachment;
};
