/*
 * Parses drawings in a background thread, makes the silhouettes that will be needed first, and
 * stores the results until Take hands them over. The thread and its callers share just the map of
 * finished drawings, which the mutex guards. Begin starts the thread, and either WaitUntilDone or
 * End joins it.
 */
#include "engine/render/ArtPreloader.h"

#include <SDL.h>

#include <mutex>
#include <thread>

#include "engine/scene/Resources.h"

namespace {

struct Store {
    std::mutex lock;
    std::map<std::pair<std::string, bool>, std::unique_ptr<Art>> drawings;
    std::jthread cutter;  // the last member: ends before the others are destroyed
};

Store& TheStore() {
    static Store store;
    return store;
}

void LoadAll(const std::stop_token& end, const std::vector<std::string>& folders) {
    SDL_SetThreadPriority(SDL_THREAD_PRIORITY_LOW);
    std::set<std::string> known;
    for (const std::string& folder : folders)
        for (const std::string& file : Resources::List(folder, ".svg")) {
            if (end.stop_requested()) return;
            // A file that is listed for two folders is cut once, at its first place.
            if (!known.insert(file).second) continue;
            // Part of the key: Take finds a drawing only if its caller passes the same value for
            // `asScenery`.
            const bool isScenery = file.starts_with("places/");
            std::unique_ptr<Art> art;
            try {
                art = Art::FromSvg(Resources::Text(file), file, isScenery);
            } catch (const ContentError&) {
                continue;  // Art::Load reports it if the drawing is needed
            }
            // Also makes the silhouettes for its shadows, and for the head in round portraits.
            if (isScenery)
                for (auto [height, strength] : SCENERY_SHADOWS) art->SilhouetteOf(0, {}, height);
            else if (!art->Data("shadow").empty() || file.starts_with("figures/"))
                art->SilhouetteOf(0);
            if (const int head = art->PartIndex("head"); head >= 0) art->SilhouetteOf(head);
            // Locked after the slow work, so that Take waits for no more than an insertion.
            std::lock_guard guard(TheStore().lock);
            // Drops ".svg": "figures/RobinHood.svg" is stored as "figures/RobinHood", the form
            // that Art::Load asks for.
            TheStore().drawings[{file.substr(0, file.size() - 4), isScenery}] = std::move(art);
        }
}

}  // namespace

void ArtPreloader::Begin(std::vector<std::string> folders) {
    // If a thread is still running, the assignment first asks it to stop and joins it.
    TheStore().cutter = std::jthread(LoadAll, std::move(folders));
}

void ArtPreloader::WaitUntilDone() {
    // Needs a thread that hasn't been joined yet, as join throws for an empty jthread.
    TheStore().cutter.join();
}

void ArtPreloader::End() {
    // Assigning an empty jthread requests the stop and waits for the thread; without one it does
    // nothing.
    TheStore().cutter = {};
}

std::unique_ptr<Art> ArtPreloader::Take(const std::string& path, bool asScenery) {
    std::lock_guard guard(TheStore().lock);
    // Taking the node out of the map passes ownership to the caller, so a second call for the same
    // drawing gets null.
    auto found = TheStore().drawings.extract({path, asScenery});
    return found ? std::move(found.mapped()) : nullptr;
}
