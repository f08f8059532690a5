/*
 * Adds the path of the context object to a message before logging it.
 */
#include "utils/CustomDebug.h"

#include "engine/scene/SceneObject.h"

void CustomDebug::Write(::Log::Level level, std::string message, const SceneObject* context) {
    if (context) message += " (" + context->Path() + ")";
    ::Log::Write(level, message);
}
