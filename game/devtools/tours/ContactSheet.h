#pragma once

#include "engine/render/Picture.h"

#include <vector>

// All pictures of a tour side by side, small.
class ContactSheet {
public:
    void Add(const Picture& picture);
    Picture Make() const;

private:
    std::vector<Picture> thumbs;
};
