#pragma once

#include <filesystem>
#include <utility>

// An open file descriptor; the destructor closes it.
class Descriptor {
public:
    Descriptor() = default;
    explicit Descriptor(int opened) : number(opened) {}
    ~Descriptor() { Close(); }
    Descriptor(Descriptor&& other) noexcept : number(std::exchange(other.number, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(number, other.number);
        return *this;
    }

    enum class Turn { Wait, OrNone };
    // Opens a file for writing under an exclusive lock, and creates it if missing. On failure, errno tells the reason:
    // EWOULDBLOCK when another program holds the lock and Turn is OrNone.
    static Descriptor OpenAlone(const std::filesystem::path& path, unsigned permissions, Turn turn);

    explicit operator bool() const { return number >= 0; }
    operator int() const { return number; }

private:
    void Close();

    int number = -1;
};
