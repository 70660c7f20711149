#include "engine/scene/canvas.hpp"

void Canvas::begin(const Rect& view, float density)
{
    density_ = density;
    clips_.assign(1, view);
    effect_ = {};
    cover();
}

void Canvas::cover()
{
    quads_ = 0;
    batches_.clear();
    startBatch();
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

void Canvas::useEffect(const Effect& effect)
{
    if (effect == effect_)
        return;
    effect_ = effect;
    startBatch();
}

void Canvas::changeTexture(Texture* texture, bool grey)
{
    if (batches_.back().quadCount > 0)
        startBatch();
    batches_.back().texture = texture;
    batches_.back().grey = grey;
}

void Canvas::startBatch()
{
    if (batches_.empty() || batches_.back().quadCount > 0)
        batches_.emplace_back();
    Batch& batch = batches_.back();
    batch = {};
    batch.effect = effect_;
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
