/*
 * Registers the class as a service under its alias IStatisticsManager.
 */
#include "framework/storage/StatisticsManager.h"

#include "framework/startup/InitializableService.h"

INIT_QUEUE_SERVICE(General::StatisticsManager, -10, IStatisticsManager)
