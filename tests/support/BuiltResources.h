#pragma once

// Where the resources lie that were built with these tests.
extern const char* const BuiltResources;
