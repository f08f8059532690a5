#pragma once
// The interface through which fighters and weapons start finishing scenes. Implemented by FatalityManager.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class FatalityBase;
class Match;
struct CollisionInfo;
enum class WeaponType : int;

class IFatalityManager : public Component {
public:
    Event<WeaponType> OnFatalityEnd;

    virtual void Init(const Ref<Match>& level) = 0;
    virtual void StartFatality(CollisionInfo& info) = 0;
    virtual void Cut(CollisionInfo& info) = 0;         // starts the scene, or continues the running one
    virtual void UpdateFatality(float deltaTime) = 0;  // each physics step
    virtual Ref<FatalityBase> ActiveFatality() const = 0;
};
