#pragma once

#include <filesystem>
#include <utility>

// An open file of the system. It is closed on the way out.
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
    // To be written by us alone, and made when there is none. When it stays closed, errno says why: EWOULDBLOCK when
    // somebody else has it and we don't wait for our turn.
    static Descriptor OpenAlone(const std::filesystem::path& path, unsigned permissions, Turn turn);

    explicit operator bool() const { return number >= 0; }
    operator int() const { return number; }

private:
    void Close();

    int number = -1;
};
