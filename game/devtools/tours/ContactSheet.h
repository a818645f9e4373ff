#pragma once

#include "engine/render/Picture.h"

#include <vector>

// All pictures of a tour side by side, small.
class ContactSheet {
public:
    void Add(const Picture& picture);
    void Shorten(std::size_t pictures); // to the first ones
    Picture Make() const;

private:
    std::vector<Picture> thumbs;
};
