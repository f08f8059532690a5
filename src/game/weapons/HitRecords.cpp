#include "game/weapons/HitRecords.h"

void PeriodicalDamageInfo::Describe(Class<PeriodicalDamageInfo>& c) {
    c.Field("position", &PeriodicalDamageInfo::position);
    c.Field("weaponType", &PeriodicalDamageInfo::weaponType);
    c.Field("frequency", &PeriodicalDamageInfo::frequency);
    c.Field("radius", &PeriodicalDamageInfo::radius);
    c.Field("damage", &PeriodicalDamageInfo::damage);
    c.Field("duration", &PeriodicalDamageInfo::duration);
    c.Field("isSpreadEnabled", &PeriodicalDamageInfo::isSpreadEnabled);
    c.Field("type", &PeriodicalDamageInfo::type);
}
