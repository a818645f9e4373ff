// Headers that nearly every source reads, read once. Sources still include what they use.
#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/format.h>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#ifdef GTEST_HAS_PTHREAD // a test program
#include <gtest/gtest.h>
#endif
