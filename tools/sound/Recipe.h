#pragma once

#include "tools/sound/Wave.h"

#include <map>
#include <string>
#include <string_view>

// A value that changes over the length of a sound, given at evenly spaced points.
class Curve {
public:
    Curve(double value = 1) : points{value} {}
    explicit Curve(std::vector<double> values) : points(std::move(values)) {}
    // The value at a share of the length, 0 to 1. Pitches change by equal ratios, other values linearly.
    double At(double share, bool asPitch = false) const;
    bool Moves() const { return points.size() > 1; }

private:
    std::vector<double> points;
};

// One line of a recipe: an instrument and how it is played. The format is described in resources/sounds/README.md.
class Layer {
public:
    std::string Instrument;

    explicit Layer(std::string_view line); // throws if the line can't be read

    // Reads the values of a single note, in one variant of the sound.
    struct Note {
        const Layer* Of;
        std::size_t Variant, Number;
        Chance* Luck;

        double Value(std::string_view name, double otherwise) const;
        Curve Moving(std::string_view name, const Curve& otherwise) const;
        std::string Word(std::string_view name, std::string_view otherwise) const;
    };
    std::size_t NotesOf(std::string_view name, std::size_t variant) const; // number of notes that the value lists
    void ExpectAllUsed() const; // throws if the line has a value that the instrument doesn't use

private:
    std::string Chosen(std::string_view name, std::size_t variant) const;

    std::map<std::string, std::string, std::less<>> values;
    mutable std::map<std::string, bool, std::less<>> used;
};

struct Recipe {
    std::string Name;
    std::size_t Variants = 1;
    std::vector<Layer> Layers;

    // Reads recipes from a text. Each one starts with its name and number of variants ("Splash x3"), followed by its
    // layers, indented. "#" starts a comment.
    static std::vector<Recipe> ReadAll(std::string_view text);
    Wave Play(std::size_t variant) const;
};
