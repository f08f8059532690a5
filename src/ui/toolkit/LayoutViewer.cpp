/*
 * Shows the layout that the command line names; the language is changed first, so that the layout
 * is made in it.
 */
#include "ui/toolkit/LayoutViewer.h"

#include "engine/host/Host.h"
#include "engine/ui/Layout.h"
#include "ui/toolkit/LocalisationManager.h"

bool LayoutViewer::IsRequested() {
    return Host::HasOption("layout");
}

void LayoutViewer::Start() {
    const auto language = ParseEnum(Host::Option("language"), DeviceLanguage::English);
    LocalisationManager::Instance()->ChangeLanguage(language);
    Layouts::Make(Host::Option("layout"));
}
