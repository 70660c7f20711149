#include "engine/scene/canvas.hpp"

void Canvas::begin(const Rect& view)
{
    quads_ = 0;
    batches_.clear();
    clips_.assign(1, view);
    shader_ = nullptr;
    startBatch();
}

void Canvas::quad(const Texture* texture, const std::array<Vertex, 4>& corners)
{
    const std::uint8_t slot = slotOf(texture);
    Vertex* to = nextQuad();
    for (const Vertex& corner : corners) {
        *to = corner;
        to++->slot = slot;
    }
}

void Canvas::pushClip(const Rect& clip)
{
    clips_.push_back(clips_.back().intersection(clip));
    startBatch();
}

void Canvas::popClip()
{
    clips_.pop_back();
    startBatch();
}

void Canvas::useShader(const Shader* shader)
{
    if (shader == shader_)
        return;
    shader_ = shader;
    startBatch();
}

std::uint8_t Canvas::addTexture(const Texture* texture)
{
    if (batches_.back().textureCount == SLOTS)
        startBatch();
    Batch& batch = batches_.back();
    batch.textures[batch.textureCount] = texture;
    return batch.textureCount++;
}

void Canvas::startBatch()
{
    if (batches_.empty() || batches_.back().quadCount > 0)
        batches_.emplace_back();
    Batch& batch = batches_.back();
    batch = {};
    batch.shader = shader_;
    batch.clip = clips_.back();
    batch.firstQuad = quads_;
}

void Canvas::makeRoom()
{
    const std::uint32_t room = std::max(1024u, room_ * 2);
    auto larger = std::make_unique_for_overwrite<Vertex[]>(std::size_t(room) * 4);
    std::copy_n(vertices_.get(), std::size_t(quads_) * 4, larger.get());
    vertices_ = std::move(larger);
    room_ = room;
}
