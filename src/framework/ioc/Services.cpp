#include "framework/ioc/Services.h"

// Never destroyed, as other objects may request services while the program ends.
static ServiceContainer*& TheContainer() {
    static auto* container = new ServiceContainer;
    return container;
}

IServiceContainer& Services::Container() {
    return *TheContainer();
}

void Services::Reset() {
    ++run;
    delete std::exchange(TheContainer(), new ServiceContainer);
}
