/*
 * Turns sharing into a copy to the clipboard plus a toast, and reports the outcome through events.
 * Both ShareAll variants end in Share, which raises one of its two events per call.
 */
#include "dormant/device/Sharing.h"

#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "utils/CustomDebug.h"

static void Share(const std::string& text, const std::string& link, const std::string& notice) {
    // Without a copy there is no toast, only the dismissal.
    if (!Host::CopyToClipboard(text + " " + link)) return ZQSharingManager::OnShareDismiss(0);
    OverlayPanel panel;
    panel.kind = PanelKind::Toast;
    panel.message = notice;
    Overlay::Show(std::move(panel));
    ZQSharingManager::OnShareComplete(0);
}

void ZQSharingManager::ShareAll(const std::string& text, const std::string& link) {
    Share(text, link, text);
}

void ZQSharingManager::ShareAll(const std::string& text, const std::string& link,
                                const std::vector<std::uint8_t>& image) {
    const std::string file = Files::UserFolder() + "/shared.png";
    // If the image can't be saved, text and link are still shared and the toast shows the text.
    const bool isKept =
        Files::WriteAtomically(file, {reinterpret_cast<const char*>(image.data()), image.size()});
    Share(text, link, isKept ? file : text);
}

bool ZQSharingManager::OpenService(const std::string& scheme) {
    if (AvaliableService(scheme)) OpenInstagramLink(scheme);
    return false;
}
void ZQSharingManager::OpenInstagramLink(const std::string& link) {
    // The slash that ends each prefix makes the host name match as a whole.
    const bool isThere =
        link.starts_with("https://instagram.com/") || link.starts_with("https://www.instagram.com/");
    if (!isThere) CustomDebug::LogWarning("only pages of instagram.com are opened");
    // A refused link also raises the event, with false.
    OnSeriveOpened(isThere && Host::OpenInBrowser(link));
}
