/*
 * Copies text and link as one string and reports the outcome through events, which listeners hear
 * before the call returns. The notice appears only once the copy has succeeded.
 */
#include "asleep/device/Sharing.h"

#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "utils/CustomDebug.h"

void ZQSharingManager::ShareAll(const std::string& text, const std::string& link) {
    if (!Host::CopyText(text + " " + link)) return OnShareDismiss(0);
    OverlayPanel notice;
    notice.kind = PanelKind::Toast;
    notice.message = text;
    notice.seconds = 2;
    Overlay::Show(std::move(notice));
    OnShareComplete(0);
}

void ZQSharingManager::ShareAll(const std::string& text, const std::string& link,
                                const std::vector<std::uint8_t>&) {
    CustomDebug::LogWarning("the picture isn't shared");
    ShareAll(text, link);
}

bool ZQSharingManager::OpenService(const std::string& scheme) {
    if (AvaliableService(scheme)) OpenInstagramLink(scheme);
    return false;
}
void ZQSharingManager::OpenInstagramLink(const std::string& link) {
    // The slash after the host belongs to the prefix, so a longer host that merely begins alike
    // doesn't pass.
    const bool isThere =
        link.starts_with("https://instagram.com/") || link.starts_with("https://www.instagram.com/");
    if (!isThere) CustomDebug::LogWarning("only pages of instagram.com are opened");
    // Other links never reach the host, and listeners hear false for them too.
    OnSeriveOpened(isThere && Host::OpenAddress(link));
}
