#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "utils/ObjectPool.h"

// Gives its object back to its pool when its effect has ended.
class ParticleSystemAutoDestroy : public Component {
public:
    FIELDS(ParticleSystemAutoDestroy, Component, systemRoot)
    void OnFrame() override;

private:
    Ref<ParticleEffect> systemRoot;  // none: the first on or below this object
};
REGISTER(ParticleSystemAutoDestroy)

void ParticleSystemAutoDestroy::OnFrame() {
    if (!systemRoot) systemRoot = Object().GetBelow<ParticleEffect>();
    if (systemRoot && !systemRoot->IsAlive()) ObjectPoolHelper::ReturnToPool(&Object());
}
