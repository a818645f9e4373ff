#pragma once

// The folder of game resources that was built together with these tests.
extern const char* const BuiltResources;
