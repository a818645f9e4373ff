#include "engine/render/gl/GlTextures.h"

#include <algorithm>

namespace {
struct Layout {
    GLint Internal;
    GLenum Format, Type;
    std::size_t PixelSize;
};

Layout LayoutOf(const Texture& texture, bool asLight) {
    switch (texture.Settings().Format) {
    case PixelFormat::RgbaHalf:
        return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8};
    case PixelFormat::R8:
        return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
    case PixelFormat::Rgba8:
        break;
    }
    return {asLight ? GL_SRGB8_ALPHA8 : GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
}
} // namespace

bool GlTextures::HasMips(const Texture& texture) const {
    return texture.Settings().Mips && (hasHalfTargets || texture.Settings().Format != PixelFormat::RgbaHalf);
}

void GlTextures::Write(const Texture& texture, int firstRow, int endRow) const {
    const Layout layout = LayoutOf(texture, false);
    const auto skipped = static_cast<std::size_t>(firstRow) * static_cast<std::size_t>(texture.Width());
    gl->TexSubImage2D(GL_TEXTURE_2D, 0, 0, firstRow, texture.Width(), endRow - firstRow, layout.Format, layout.Type,
                      texture.Bytes().data() + skipped * layout.PixelSize);
    if (HasMips(texture)) gl->GenerateMipmap(GL_TEXTURE_2D);
}

GLuint GlTextures::Create(const Texture& texture, bool asLight) const {
    GLuint name = 0;
    gl->GenTextures(1, &name);
    gl->BindTexture(GL_TEXTURE_2D, name);
    const TextureSettings& settings = texture.Settings();
    const GLint across = settings.Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint up = settings.Repeat && !settings.AcrossOnly ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint near = settings.Smooth ? GL_LINEAR : GL_NEAREST;
    const GLint small = !HasMips(texture)  ? near
                        : !settings.Smooth ? GL_NEAREST_MIPMAP_NEAREST
                        : blendsMips       ? GL_LINEAR_MIPMAP_LINEAR
                                           : GL_LINEAR_MIPMAP_NEAREST;
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, across);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, up);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small);
    const Layout layout = LayoutOf(texture, asLight);
    gl->TexImage2D(GL_TEXTURE_2D, 0, layout.Internal, texture.Width(), texture.Height(), 0, layout.Format, layout.Type,
                   texture.Bytes().data());
    if (HasMips(texture)) gl->GenerateMipmap(GL_TEXTURE_2D);
    return name;
}

void GlTextures::Bind(const Texture& texture, bool asLight) {
    Texture::Copy& copy = texture.RendererCopy();
    if (copy.Slot == 0 || copy.Slot > entries.size() || entries[copy.Slot - 1].Source != &texture) {
        const auto free = std::find_if(entries.begin(), entries.end(),
                                       [](const Entry& entry) { return !entry.Plain && !entry.Light; });
        copy.Slot = static_cast<std::uint32_t>(free - entries.begin()) + 1;
        if (free == entries.end()) entries.emplace_back();
        entries[copy.Slot - 1].Source = texture;
    }
    Entry& entry = entries[copy.Slot - 1];
    if (copy.FirstRow < copy.EndRow) {
        for (const GLuint name : {entry.Plain, entry.Light}) {
            if (name == 0) continue;
            gl->BindTexture(GL_TEXTURE_2D, name);
            Write(texture, copy.FirstRow, copy.EndRow);
        }
        copy.FirstRow = copy.EndRow = 0;
    }
    const bool convert = asLight && !texture.Settings().IsData && texture.Settings().Format == PixelFormat::Rgba8;
    GLuint& name = convert ? entry.Light : entry.Plain;
    if (name == 0)
        name = Create(texture, convert);
    else
        gl->BindTexture(GL_TEXTURE_2D, name);
}

void GlTextures::Sweep() {
    for (Entry& entry : entries) {
        if (!entry.Source.Lost()) continue;
        gl->DeleteTextures(1, &entry.Plain);
        gl->DeleteTextures(1, &entry.Light);
        entry = {};
    }
}

void GlTextures::Release() {
    for (const Entry& entry : entries) {
        gl->DeleteTextures(1, &entry.Plain);
        gl->DeleteTextures(1, &entry.Light);
    }
    entries.clear();
}
