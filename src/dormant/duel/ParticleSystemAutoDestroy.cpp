#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "utils/ObjectPool.h"

// Returns its object to the pool when the effect has ended.
class ParticleSystemAutoDestroy : public Component {
public:
    FIELDS(ParticleSystemAutoDestroy, Component, systemRoot)
    void OnFrame() override;

private:
    Ref<ParticleEffect> systemRoot;  // null: the first one on this object or below it
};
REGISTER(ParticleSystemAutoDestroy)

void ParticleSystemAutoDestroy::OnFrame() {
    if (!systemRoot) systemRoot = Object().GetBelow<ParticleEffect>();
    if (systemRoot && !systemRoot->IsAlive()) ObjectPoolHelper::ReturnToPool(&Object());
}
