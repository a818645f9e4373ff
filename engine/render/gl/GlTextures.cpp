/*
 * Keeps the OpenGL copies of textures and brings them up to date when they are bound. A texture
 * can have two copies, a plain one and one whose colours are converted to light on reading, each
 * created when first needed. Bind finds the entry through the slot number stored with the texture,
 * rewrites stale copies, creates a missing one and paints waiting parts. Uploads go to the texture
 * bound at the active unit, so the caller chooses the unit first.
 */
#include "engine/render/gl/GlTextures.h"

#include "engine/render/TextureMips.h"

#include <GLES2/gl2ext.h>
#include <algorithm>
#include <bit>

namespace {
struct Layout {
    GLenum Internal, Format, Type;
};

// Only Rgba8 has a variant for light; the other formats ignore `asLight`.
Layout LayoutOf(const Texture& texture, bool asLight) {
    switch (texture.Settings().Format) {
    case PixelFormat::RgbaHalf:
        return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    case PixelFormat::R8:
        return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::Rgba8:
        break;
    }
    return {asLight ? GLenum{GL_SRGB8_ALPHA8} : GLenum{GL_RGBA8}, GL_RGBA, GL_UNSIGNED_BYTE};
}

// A side of 256 has a bit width of 9 and so 8 smaller levels, from 128 down to 1. Textures in
// parts count from the cell instead, so that the levels stop before a cell shrinks below one
// texel.
int MipCount(const Texture& texture) { // number of levels below the full-size one
    const int side = texture.Settings().InParts ? Texture::PartCell : std::max(texture.Width(), texture.Height());
    return texture.Settings().Mips ? static_cast<int>(std::bit_width(static_cast<unsigned>(side))) - 1 : 0;
}
} // namespace

void GlTextures::Write(const Texture& texture, Int2 corner, Int2 size, std::span<const std::uint8_t> pixels,
                       bool asLight) const {
    const Layout layout = LayoutOf(texture, asLight);
    const auto write = [&](int level, int width, int height, std::span<const std::uint8_t> bytes) {
        // The corner shrinks with the level: a part at 64 starts at 16 on level 2.
        gl->TexSubImage2D(GL_TEXTURE_2D, level, corner.x >> level, corner.y >> level, width, height, layout.Format,
                          layout.Type, bytes.data());
    };
    write(0, size.x, size.y, pixels);
    if (!texture.Settings().Mips) return;
    int number = 0;
    for (const TextureMips::Level& level :
         TextureMips::Make(pixels, size, texture.Settings().Format, asLight, MipCount(texture)))
        write(++number, level.Width, level.Height, level.Bytes);
}

// A texture in parts has no upload as a whole. Bind paints its parts one by one.
void GlTextures::Write(const Texture& texture, bool asLight) const {
    if (!texture.Settings().InParts)
        Write(texture, Int2(0), {texture.Width(), texture.Height()}, texture.Bytes(), asLight);
}

GLuint GlTextures::Create(const Texture& texture, bool asLight) const {
    GLuint name = 0;
    gl->GenTextures(1, &name);
    gl->BindTexture(GL_TEXTURE_2D, name);
    const TextureSettings& settings = texture.Settings();
    const GLint across = settings.Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint up = settings.Repeat && !settings.AcrossOnly ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint near = settings.Smooth ? GL_LINEAR : GL_NEAREST;
    // Without `blendsMips`, which the renderer turns off on a processor, each pixel reads a single
    // level to save work.
    const GLint small = !settings.Mips     ? near
                        : !settings.Smooth ? GL_NEAREST_MIPMAP_NEAREST
                        : blendsMips       ? GL_LINEAR_MIPMAP_LINEAR
                                           : GL_LINEAR_MIPMAP_NEAREST;
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, across);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, up);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, small);
    if (settings.Slanted && blendsMips && gl->HasExtension("GL_EXT_texture_filter_anisotropic"))
        gl->TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 4);
    // This storage can't change its size or level count later, so the levels counted here must
    // match those that Write fills.
    gl->TexStorage2D(GL_TEXTURE_2D, 1 + MipCount(texture), LayoutOf(texture, asLight).Internal, texture.Width(),
                     texture.Height());
    Write(texture, asLight);
    return name;
}

void GlTextures::Delete(Entry& entry) const {
    gl->DeleteTextures(1, &entry.Plain);
    gl->DeleteTextures(1, &entry.Light);
    entry = {};
}

// Slots count from 1, and 0 means none. A number can be left from an earlier GlTextures or its
// entry may now serve another texture, so the source is compared too. The reference is valid only
// until another entry is added.
GlTextures::Entry& GlTextures::EntryOf(const Texture& texture) {
    std::uint32_t& slot = texture.RendererCopy().Slot;
    if (slot == 0 || slot > entries.size() || entries[slot - 1].Source != &texture) {
        // An entry without copies is free, so entries emptied by Sweep are used again before the
        // list grows.
        const auto free = std::find_if(entries.begin(), entries.end(),
                                       [](const Entry& entry) { return !entry.Plain && !entry.Light; });
        slot = static_cast<std::uint32_t>(free - entries.begin()) + 1;
        if (free == entries.end()) entries.emplace_back();
        entries[slot - 1].Source = texture;
    }
    return entries[slot - 1];
}

void GlTextures::Bind(const Texture& texture, bool asLight) {
    Entry& entry = EntryOf(texture);
    Texture::Copy& copy = texture.RendererCopy();
    const TextureSettings& settings = texture.Settings();
    // Both existing copies are rewritten, since the flag is cleared for both. A missing copy needs
    // nothing, as Create uploads the current pixels.
    if (std::exchange(copy.IsStale, false)) {
        for (const GLuint* known : {&entry.Plain, &entry.Light}) {
            if (*known == 0) continue;
            gl->BindTexture(GL_TEXTURE_2D, *known);
            Write(texture, known == &entry.Light);
        }
    }
    // Data must reach the shader unchanged, and parts are always written to the plain copy.
    const bool convert = asLight && !settings.IsData && !settings.InParts && settings.Format == PixelFormat::Rgba8;
    GLuint& wanted = convert ? entry.Light : entry.Plain;
    if (wanted == 0)
        wanted = Create(texture, convert);
    else
        gl->BindTexture(GL_TEXTURE_2D, wanted);
    std::vector<Color32> painted;
    for (const Texture::Part& part : std::exchange(copy.Parts, {})) {
        // Each part starts out transparent, so texels that Paint leaves alone don't show the
        // previous part.
        painted.assign(static_cast<std::size_t>(part.Size.x * part.Size.y), Color32(0, 0, 0, 0));
        part.Paint(painted);
        Write(texture, part.Corner, part.Size,
              {reinterpret_cast<const std::uint8_t*>(painted.data()), painted.size() * sizeof(Color32)}, false);
    }
}

// Entries are emptied but not removed, because removing one would shift the slots of the others.
void GlTextures::Sweep() {
    for (Entry& entry : entries)
        if (entry.Source.Lost()) Delete(entry);
}

void GlTextures::Release() {
    for (Entry& entry : entries) Delete(entry);
    entries.clear();
}
