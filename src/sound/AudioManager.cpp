/*
 * Plays, stops and adjusts sounds by key. Most requests to play or stop become actions in
 * actionQueue, which RunQueue carries out in the scene's Sounds phase before it lets the announcer
 * say at most one waiting line. PlaySoundWithKey passes a sound to SoundDecorator and records it
 * in activeSounds, and the functions that stop, fade, pause or look up sounds work on that record.
 * The player's settings are saved in the preferences and handed to the same service.
 */
#include "sound/AudioManager.h"

#include "engine/core/Clock.h"
#include "engine/ui/Widgets.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "sound/SoundDecorator.h"

REGISTER(AudioManager)

// ---------------------------------------------------------------------------------------------- life cycle

void AudioManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // Apply the player's settings right away: otherwise, disabled sounds could be heard until OnStart.
    isMusicEnabled = CustomPlayerPrefs::GetInt(MUSIC_KEY, 1) == 1;
    isSoundsEnabled = CustomPlayerPrefs::GetInt(SOUNDS_KEY, 1) == 1;
    // These two only pass the settings on. Saving them and telling the listeners is left to
    // OnStart.
    SetMusicEnable(isMusicEnabled);
    SetSoundsEnable(isSoundsEnabled);

    static bool hasWork = false;  // AddWork can't be undone, so it is called only once
    if (!std::exchange(hasWork, true))
        Scene::AddWork(Scene::Phase::Sounds, 0, [] {
            // The work outlives any single manager, so it looks up the current one at each run
            // instead of capturing this.
            if (Ref<AudioManager> manager = InstanceIfExist()) manager->RunQueue();
        });
    Button::OnSound.Connect(this, [](const std::string& key) { PlayAudioWithKey(key); });
}

void AudioManager::OnEnable() {
    isEnableManager = true;
}

void AudioManager::OnStart() {
    // Repeats what OnWake did, because the sound service may not have existed then, and also
    // raises the change events.
    SetIsMusicEnabled(isMusicEnabled);
    SetIsSoundsEnabled(isSoundsEnabled);
}

void AudioManager::OnDisable() {
    StopAllSounds();
    // From here on PlayLater drops new requests. Requests to stop a sound are still accepted.
    isEnableManager = false;
}

// Returns null until the sound service has started.
Ref<SoundDecorator> AudioManager::CoreManager() const {
    return SoundDecorator::InstanceIfExist();
}

// ------------------------------------------------------------------------------------------------ requests

void AudioManager::RunQueue() {
    while (!actionQueue.empty()) {
        // Taken out of the queue before it runs: an action may add others, which can move the
        // queue's elements in memory. Added actions still run in this loop.
        Action action = std::move(actionQueue.front());
        actionQueue.erase(actionQueue.begin());
        TryRun("sound", action);
    }
    // Ends the frame for TryAddToFrame. Requests that bypass the queue, as in
    // PlaySoundForDuration, count towards the frame that the next run ends.
    startedThisFrame.clear();
    // One line per run: once started, it is in activeSounds and holds back the next one. Lines
    // wait while the match is paused.
    if (!isMatchPaused && !announcerQueue.empty() &&
        CanAnnouncerSpeak(Clock::RealTime() - announcerQueue.front().requestTime)) {
        Action say = std::move(announcerQueue.front().say);
        announcerQueue.erase(announcerQueue.begin());
        TryRun("sound", say);
    }
}

// True if the announcer may say the next line: the last one has ended, and no loud hit has just started.
bool AudioManager::CanAnnouncerSpeak(double waited) const {
    // Seconds. A hit that began less than RECENT ago delays the next line, but never by more than MAX_WAIT.
    constexpr float RECENT = 0.35f, MAX_WAIT = 1.2f;
    constexpr float HIT_VOLUME = 0.5f;  // softer hits don't count
    constexpr int HIT_PRIORITY = 60;    // explosions have a lower number
    for (const auto& [key, tracked] : activeSounds)
        for (const Wrapper& sound : tracked) {
            // Music and loops may go on for long, so they never hold the announcer back.
            if (!sound || sound->TypeOfSound() == SoundType::Music || sound->Loop()) continue;
            // Speech blocks the next line for as long as it is tracked; MAX_WAIT applies only to
            // hits.
            if (sound->IsSpeech()) return false;
            const bool isLoudHit = sound->Priority() <= HIT_PRIORITY && sound->Volume() > HIT_VOLUME;
            // A hit of priority 50 and volume 0.8 that began 0.2 s ago holds back a line that has
            // waited 0.5 s, but not one that has waited 1.5 s.
            if (isLoudHit && sound->Time() < RECENT && waited < MAX_WAIT) return false;
        }
    return true;
}

// A sound that is requested several times in a frame plays only once: more would just be louder. Requests
// with a callback always play.
bool AudioManager::TryAddToFrame(const std::string& key, const Action& callback) {
    // The key is inserted even if there is a callback, so a later request without one is skipped
    // in the same frame.
    return startedThisFrame.insert(key).second || callback;
}

// Queues a line for the announcer. Skips it if the same line was requested in the last few seconds.
void AudioManager::QueueAnnouncement(const std::string& key, const Action& callback) {
    constexpr double REPEAT_SECONDS = 5;
    const double now = Clock::RealTime();
    const double* last = lastRequested.Find(key);
    // A skipped request doesn't renew the time. Of requests at 0, 3 and 6 seconds, the second is
    // skipped and the third is queued.
    if (last && now - *last < REPEAT_SECONDS && !callback) return;
    lastRequested[key] = now;
    announcerQueue.push_back({[=, this] { PlaySoundWithKey(key, callback); }, now});
}

static Ref<AudioManager> ManagerFor(std::string_view key) {
    return key.empty() ? nullptr : AudioManager::InstanceIfExist();
}

void AudioManager::PlayLater(std::string_view key,
                             std::function<void(AudioManager&, const std::string&)> play) {
    Ref<AudioManager> self = ManagerFor(key);
    // The key is copied into a string because the caller's text may be gone when the queue runs.
    if (self && self->isEnableManager)
        self->actionQueue.push_back(
            [self, key = std::string(key), play = std::move(play)] { play(*self, key); });
}

void Sounds::PlayAudioWithKey(std::string_view key) {
    PlayAudioWithKey(key, Action());
}
void Sounds::PlayAudioWithKey(std::string_view key, Action callback) {
    AudioManager::PlayLater(key, [callback](AudioManager& self, const std::string& key) {
        // Looked up when the action runs, not when it is requested, as the service may have
        // started in between. A key without a configuration is treated as an ordinary sound.
        Ref<SoundDecorator> service = self.CoreManager();
        const auto config = service ? service->Sounds().GetSoundConfig(key) : nullptr;
        if (config && config->IsSpeech())
            self.QueueAnnouncement(key, callback);
        else if (self.TryAddToFrame(key, callback))
            self.PlaySoundWithKey(key, callback);
    });
}

void Sounds::PlayAudioWithKey(std::string_view key, float volume) {
    PlayAudioWithKey(key, volume, {});
}
void Sounds::PlayAudioWithKey(std::string_view key, float volume, Action callback) {
    // Requests with a volume don't check for speech, so a spoken line given this way starts
    // without waiting for the announcer's turn.
    AudioManager::PlayLater(key, [=](AudioManager& self, const std::string& key) {
        if (self.TryAddToFrame(key, callback)) self.PlaySoundWithKey(key, volume, callback);
    });
}

void Sounds::Play(std::string_view key, const PlayOptions& how) {
    AudioManager::PlayLater(key, [how](AudioManager& self, const std::string& key) {
        if (!self.TryAddToFrame(key)) return;
        Wrapper sound = self.PlaySoundWithKey(key, {}, how.place);
        if (!sound) return;
        sound->SetVolume(how.volume);
        // Multiplies the pitch that the sound already has, whereas PlaySoundForDuration replaces
        // it.
        sound->Source()->SetPitch(sound->Source()->Pitch() * how.pitch);
    });
}

void Sounds::PlaySingleAudioWithKey(std::string_view key) {
    AudioManager::PlayLater(key, [](AudioManager& self, const std::string& key) {
        // Checked inside the action, so the second of two requests in one frame already finds the
        // first one's sound.
        if (!self.IsPlaying(key)) self.PlaySoundWithKey(key, {});
    });
}

void Sounds::StopAudioWithKey(std::string_view key, float fade) {
    // Queued like the requests to play, so that a sound requested and stopped in the same frame is
    // first started and then stopped. Stopping at once would find nothing.
    if (Ref<AudioManager> self = ManagerFor(key))
        self->actionQueue.push_back([=, key = std::string(key)] { self->StopSound(key, fade); });
}

// ------------------------------------------------------------------------------------------------- playing

AudioManager::Wrapper AudioManager::PlaySoundWithKey(const std::string& key, const Action& callback,
                                                     Vector3 place) {
    Ref<SoundDecorator> service = CoreManager();
    if (!service || Scene::IsClosing()) return {};  // closing screens would start music as the game ends
    Ref<AudioManager> self = this;
    // Runs when the sound has ended. If StopSound has already removed it from the record, the
    // erase does nothing. The requester's callback is called even if the manager is gone.
    Wrapper sound = service->Play(key, place, [self, key, callback](const Wrapper& ended) {
        if (self)
            if (auto* tracked = self->activeSounds.Find(key)) std::erase(*tracked, ended);
        if (callback) callback();
    });
    if (sound) activeSounds[key].push_back(sound);
    return sound;
}

void AudioManager::PlaySoundWithKey(const std::string& key, float volume, const Action& callback) {
    if (Wrapper sound = PlaySoundWithKey(key, callback)) sound->SetVolume(volume);
}

void AudioManager::StopSound(const std::string& key, float fade) {
    if (!IsPlaying(key)) return;
    std::vector<Wrapper>& tracked = activeSounds[key];
    // Only the oldest sound of this key is stopped. It leaves the record before the service is
    // called, so a sound that is fading out no longer counts as playing and PlaySingleAudioWithKey
    // can start a new one.
    Wrapper oldest = tracked.front();
    tracked.erase(tracked.begin());
    Ref<SoundDecorator> service = CoreManager();
    if (!service || !oldest) return;
    if (fade > 0)
        service->StopWithFade(oldest, fade);
    else
        service->Stop(oldest);
}

void Sounds::SetVolumeForSound(const std::string& key, float volume) {
    Ref<AudioManager> self = ManagerFor(key);
    if (!self) return;
    // A sound that isn't playing is started at this volume, at once and not through the queue.
    if (!self->IsPlaying(key)) return self->PlaySoundWithKey(key, volume, {});
    for (const Wrapper& sound : self->activeSounds[key])
        if (sound) sound->SetVolume(volume);
}

void Sounds::FadeSound(const std::string& key, float volume, float seconds) {
    Ref<AudioManager> self = ManagerFor(key);
    if (!self || !self->IsPlaying(key)) return;
    for (const Wrapper& sound : self->activeSounds[key])
        if (sound) self->CoreManager()->Fade(sound, volume, seconds);
}

void Sounds::PlaySoundForDuration(const std::string& key, float volume, float duration, float pitch,
                                  Action callback) {
    Ref<AudioManager> self = ManagerFor(key);
    if (!self || !self->TryAddToFrame(key, callback)) return;
    Wrapper sound = self->PlaySoundWithKey(key, callback);
    if (!sound) return;
    sound->SetVolume(volume);
    sound->Source()->SetPitch(pitch);
    self->StartRoutine([self, key, sound, duration, use = sound->PlayCount()]() -> Routine {
        co_await RealSeconds(duration);
        auto* tracked = self->activeSounds.Find(key);
        // The same object can be used again for a later sound. An unchanged play count shows that
        // it is still the one started here.
        if (!tracked || !sound || sound->PlayCount() != use) co_return;
        // Stops the sound only if it was still in the record, that is, if nothing else had stopped
        // it in the meantime.
        if (std::erase(*tracked, sound) > 0) self->CoreManager()->Stop(sound);
    });
}

void Sounds::StopAllSounds() {
    Ref<AudioManager> self = AudioManager::InstanceIfExist();
    if (!self) return;
    // The record is emptied first, so an end callback that runs during StopAll finds nothing left
    // to remove.
    self->activeSounds.Clear();
    self->announcerQueue.clear();
    if (Ref<SoundDecorator> service = self->CoreManager()) service->StopAll();
}

void Sounds::StopLoops() {
    Ref<AudioManager> self = AudioManager::InstanceIfExist();
    if (!self) return;
    // Stops the tracked sounds that meet the given condition. Music is left alone, and a sound
    // stays in the record unless the service reports that it stopped it.
    auto stop = [self](auto isOver) {
        Ref<SoundDecorator> service = self->CoreManager();
        for (auto& [key, tracked] : self->activeSounds)
            std::erase_if(tracked, [&](const Wrapper& sound) {
                return sound && isOver(sound) && sound->TypeOfSound() == SoundType::Common && service &&
                       service->Stop(sound);
            });
    };
    // Stop paused sounds now, or they would go on in the menu.
    stop([](const Wrapper& sound) { return sound->Source()->IsPaused(); });
    // Lines held back by the pause would otherwise be spoken once it ends.
    if (self->isMatchPaused) self->announcerQueue.clear();
    // Loops are stopped through the queue, so that those requested earlier in this frame have
    // started by then and are stopped too.
    self->actionQueue.push_back([stop] { stop([](const Wrapper& sound) { return sound->Loop(); }); });
}

void Sounds::SetIsMatchPaused(bool isPaused) {
    static const std::string REASON = "the match is paused";
    Ref<AudioManager> self = AudioManager::InstanceIfExist();
    Ref<SoundDecorator> service = self ? self->CoreManager() : nullptr;
    if (!service) return;
    // Also holds back the announcer in RunQueue. The loop below reaches only the sounds tracked
    // now: one that starts during the pause isn't paused, and music plays on.
    self->isMatchPaused = isPaused;
    for (const auto& [key, tracked] : self->activeSounds)
        for (const Wrapper& sound : tracked) {
            if (!sound || sound->TypeOfSound() != SoundType::Common) continue;
            if (isPaused)
                service->Pause(sound, REASON);
            else
                service->Unpause(sound, REASON);
        }
}

bool AudioManager::IsPlaying(const std::string& key) const {
    const std::vector<Wrapper>* tracked = activeSounds.Find(key);
    // A key keeps its entry after its last sound has ended, so an empty list must count as not
    // playing.
    return tracked && !tracked->empty();
}

Sounds::Wrapper Sounds::Playing(const std::string& key) {
    Ref<AudioManager> self = AudioManager::InstanceIfExist();
    return self && self->IsPlaying(key) ? self->activeSounds[key].front() : nullptr;
}

float Sounds::GetMusicVolume() {
    if (Ref<AudioManager> self = AudioManager::InstanceIfExist())
        for (const auto& [key, tracked] : self->activeSounds)
            if (!tracked.empty() && tracked[0] && tracked[0]->TypeOfSound() == SoundType::Music)
                return tracked[0]->Volume();
    return 0;
}

// ------------------------------------------------------------------------------------------------ settings

void AudioManager::SetIsMusicEnabled(bool isEnabled) {
    isMusicEnabled = isEnabled;
    // Stored as 0 or 1, which OnWake compares with 1.
    CustomPlayerPrefs::SetInt(MUSIC_KEY, isEnabled);
    SetMusicEnable(isEnabled);
    OnMusicChanged(isEnabled);
}

void AudioManager::SetIsSoundsEnabled(bool isEnabled) {
    isSoundsEnabled = isEnabled;
    CustomPlayerPrefs::SetInt(SOUNDS_KEY, isEnabled);
    SetSoundsEnable(isEnabled);
    OnSoundChanged(isEnabled);
}

void AudioManager::SetMusicEnable(bool isEnabled) {
    if (Ref<SoundDecorator> service = CoreManager()) service->SetIsMusicEnabled(isEnabled);
    // UnMuteMusic tests isMusicEnabled, so callers must set that member before they call this
    // method.
    if (isEnabled) UnMuteMusic();
}

void AudioManager::SetSoundsEnable(bool isEnabled) {
    if (Ref<SoundDecorator> service = CoreManager()) service->SetIsSoundEnabled(isEnabled);
}

void Sounds::DisableVolume() {
    Ref<AudioManager> self = AudioManager::InstanceIfExist();
    if (!self) return;
    // Uses the setters that save, so music and sounds stay off at the next start too.
    self->SetIsMusicEnabled(false);
    self->SetIsSoundsEnabled(false);
}

void AudioManager::MuteSounds() {
    if (Ref<SoundDecorator> service = CoreManager()) service->MuteAll("");
}

void AudioManager::UnMuteSounds() {
    if (Ref<SoundDecorator> service = CoreManager()) service->UnmuteAll("");
}

// Unmutes the music even if other reasons to mute it remain.
void AudioManager::UnMuteMusic() {
    // Music that the player has switched off must not come back through this method.
    if (!isMusicEnabled) return;
    for (const auto& [key, tracked] : activeSounds)
        for (const Wrapper& sound : tracked)
            if (sound && sound->TypeOfSound() == SoundType::Music) sound->SetMuted(false);
}
