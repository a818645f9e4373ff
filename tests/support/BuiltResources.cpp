/*
 * Gives the tests the resource path that the build defines.
 */
#include "tests/support/BuiltResources.h"

const char* const BuiltResources = QUORBEL_RESOURCES;
