#pragma once

#include "tools/sound/Wave.h"

#include <map>
#include <string>
#include <string_view>

// A value that moves: evenly spaced points over the length of a sound.
class Curve {
public:
    Curve(double value = 1) : points{value} {}
    explicit Curve(std::vector<double> values) : points(std::move(values)) {}
    // At a share of the length from 0 to 1. Pitches move by ratios, all else in straight lines.
    double At(double share, bool asPitch = false) const;
    bool Moves() const { return points.size() > 1; }

private:
    std::vector<double> points;
};

// One line of a recipe: an instrument, and how it is played. resources/sounds/README.md tells how they are written.
class Layer {
public:
    std::string Instrument;

    explicit Layer(std::string_view line); // throws what can't be read

    // One note's values, for a variant of the sound.
    struct Note {
        const Layer* Of;
        std::size_t Variant, Number;
        Chance* Luck;

        double Value(std::string_view name, double otherwise) const;
        Curve Moving(std::string_view name, const Curve& otherwise) const;
        std::string Word(std::string_view name, std::string_view otherwise) const;
    };
    std::size_t NotesOf(std::string_view name, std::size_t variant) const; // how many follow each other
    void ExpectAllUsed() const; // throws the name of a value that nobody read

private:
    std::string Chosen(std::string_view name, std::size_t variant) const;

    std::map<std::string, std::string, std::less<>> values;
    mutable std::map<std::string, bool, std::less<>> used;
};

struct Recipe {
    std::string Name;
    std::size_t Variants = 1;
    std::vector<Layer> Layers;

    // A name with the number of variants ("Splash x3"), then its layers, indented. "#" begins a remark.
    static std::vector<Recipe> ReadAll(std::string_view text);
    Wave Play(std::size_t variant) const;
};
