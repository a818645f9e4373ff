/*
 * Keeps the call stack of each thread's latest throw and turns it into function names on request.
 * The throw stores raw addresses in per-thread variables, which the thread's next throw
 * overwrites. OfLastThrow copies them out as bytes, and Names looks each one up among the loaded
 * modules. In the other build both return empty strings.
 */
#include "engine/base/StackTrace.h"

#if defined(__linux__) && !defined(__ANDROID__) && !__has_feature(address_sanitizer)
#include <array>
#include <cstring>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fmt/format.h>
#include <memory>
#include <typeinfo>

namespace {
constexpr int MaxDepth = 40;
thread_local std::array<void*, MaxDepth> calls;
thread_local int depth = 0;

// A function without a name is shown as its offset in the program's file, for addr2line.
std::string NameOf(void* address) {
    Dl_info info{};
    if (!dladdr(address, &info)) return fmt::format("{}", address);
    if (!info.dli_sname)
        return fmt::format("{}+{:#x}", info.dli_fname,
                           static_cast<char*>(address) - static_cast<char*>(info.dli_fbase));
    int status = 0;
    // The demangled name is allocated with malloc, hence free as the deleter.
    const std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), &std::free);
    // Names that aren't mangled, such as those of C functions, fail to demangle and are shown
    // unchanged.
    return status == 0 ? readable.get() : info.dli_sname;
}
} // namespace

// Replaces the C++ runtime's throw function, to record where each exception was thrown.
extern "C" void __cxa_throw(void* object, std::type_info* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, std::type_info*, void (*)(void*));
    // RTLD_NEXT skips this definition, which would otherwise call itself.
    static const auto real = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    depth = backtrace(calls.data(), MaxDepth);
    real(object, type, destroy);
    __builtin_unreachable();
}

std::string StackTrace::OfLastThrow() {
    // Entry 0 lies in __cxa_throw itself and is dropped: 5 recorded addresses give 4.
    if (depth < 2) return {};
    return {reinterpret_cast<const char*>(&calls[1]), sizeof(void*) * static_cast<std::size_t>(depth - 1)};
}

std::string StackTrace::Names(std::string_view thrown) {
    std::string text;
    for (void* call = nullptr; thrown.size() >= sizeof call; thrown.remove_prefix(sizeof call)) {
        // The bytes may not be aligned for a pointer, so they are copied.
        std::memcpy(&call, thrown.data(), sizeof call);
        text += fmt::format("  at {}\n", NameOf(call));
    }
    return text;
}
#else
std::string StackTrace::OfLastThrow() { return {}; }
std::string StackTrace::Names(std::string_view) { return {}; }
#endif
