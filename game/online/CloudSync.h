#pragma once

// The copy of the profile that other devices see. So far there is none.
namespace CloudSync {
inline void ForgetStamp() {}
} // namespace CloudSync
