#pragma once

#include "engine/render/Picture.h"

#include <vector>

// An overview picture with small copies of all screenshots of a tour.
class ContactSheet {
public:
    void Add(const Picture& picture);
    void Shorten(std::size_t pictures); // keeps only the first ones
    Picture Make() const;

private:
    std::vector<Picture> thumbs;
};
