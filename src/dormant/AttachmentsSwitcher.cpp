/*
 * Puts one named part of a drawing into a slot of the skeleton on the same object, and lists the
 * names to choose from.
 */
#include "dormant/AttachmentsSwitcher.h"

REGISTER(AttachmentsSwitcher)

void AttachmentsSwitcher::SetAttachment() {
    const Ref<Skeleton> puppet = Get<Skeleton>();
    if (!attachment.empty()) puppet->ShowInSlot(puppet->Slot(slot), attachment);
}

std::vector<std::string> AttachmentsSwitcher::GetAttachments() const {
    std::vector<std::string> names;
    for (const ArtPart& part : Get<Skeleton>()->Drawing()->Parts())
        if (!part.name.empty()) names.push_back(part.name);
    return names;
}
