#include "engine/render/gl/GlTextures.h"

#include <GLES2/gl2ext.h>
#include <algorithm>
#include <bit>

namespace {
struct Layout {
    GLenum Internal, Format, Type;
};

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
} // namespace

void GlTextures::Write(const Texture& texture, bool asLight, Copy& copy, int firstRow, int endRow) const {
    const Layout layout = LayoutOf(texture, asLight);
    const auto write = [&](GLint level, int width, std::span<const std::uint8_t> bytes, int first, int end) {
        const std::size_t skipped = static_cast<std::size_t>(first) * static_cast<std::size_t>(width);
        if (first < end)
            gl->TexSubImage2D(GL_TEXTURE_2D, level, 0, first, width, end - first, layout.Format, layout.Type,
                              bytes.data() + skipped * PixelSize(texture.Settings().Format));
    };
    GLint level = 0;
    write(level, texture.Width(), texture.Bytes(), firstRow, endRow);
    if (!texture.Settings().Mips) return;
    copy.Mips.Update(texture, asLight, firstRow, endRow);
    for (const TextureMips::Level& mip : copy.Mips.Levels())
        write(++level, mip.Width, mip.Bytes, mip.FirstRow, mip.EndRow);
}

void GlTextures::Create(const Texture& texture, bool asLight, Copy& copy) const {
    gl->GenTextures(1, &copy.Name);
    gl->BindTexture(GL_TEXTURE_2D, copy.Name);
    const TextureSettings& settings = texture.Settings();
    const GLint across = settings.Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint up = settings.Repeat && !settings.AcrossOnly ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint near = settings.Smooth ? GL_LINEAR : GL_NEAREST;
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
    const auto longest = static_cast<unsigned>(std::max(texture.Width(), texture.Height()));
    gl->TexStorage2D(GL_TEXTURE_2D, settings.Mips ? std::bit_width(longest) : 1, LayoutOf(texture, asLight).Internal,
                     texture.Width(), texture.Height());
    Write(texture, asLight, copy, 0, texture.Height());
}

void GlTextures::Delete(Entry& entry) const {
    gl->DeleteTextures(1, &entry.Plain.Name);
    gl->DeleteTextures(1, &entry.Light.Name);
    entry = {};
}

void GlTextures::Bind(const Texture& texture, bool asLight) {
    Texture::Copy& copy = texture.RendererCopy();
    if (copy.Slot == 0 || copy.Slot > entries.size() || entries[copy.Slot - 1].Source != &texture) {
        const auto free = std::find_if(entries.begin(), entries.end(),
                                       [](const Entry& entry) { return !entry.Plain.Name && !entry.Light.Name; });
        copy.Slot = static_cast<std::uint32_t>(free - entries.begin()) + 1;
        if (free == entries.end()) entries.emplace_back();
        entries[copy.Slot - 1].Source = texture;
    }
    Entry& entry = entries[copy.Slot - 1];
    if (copy.FirstRow < copy.EndRow) {
        for (Copy* known : {&entry.Plain, &entry.Light}) {
            if (known->Name == 0) continue;
            gl->BindTexture(GL_TEXTURE_2D, known->Name);
            Write(texture, known == &entry.Light, *known, copy.FirstRow, copy.EndRow);
        }
        copy.FirstRow = copy.EndRow = 0;
    }
    const bool convert = asLight && !texture.Settings().IsData && texture.Settings().Format == PixelFormat::Rgba8;
    Copy& wanted = convert ? entry.Light : entry.Plain;
    if (wanted.Name == 0)
        Create(texture, convert, wanted);
    else
        gl->BindTexture(GL_TEXTURE_2D, wanted.Name);
}

void GlTextures::Sweep() {
    for (Entry& entry : entries)
        if (entry.Source.Lost()) Delete(entry);
}

void GlTextures::Release() {
    for (Entry& entry : entries) Delete(entry);
    entries.clear();
}
