#include "kit/spark_node.hpp"

#include "engine/draw/masked_sprite.hpp"

namespace {
constexpr Seconds SWEEP(2);
constexpr Seconds REST(3);
} // namespace

SparkNode::SparkNode(NodePtr target, std::string_view shine)
{
    Node& stencil = add(std::move(target));
    stencil.setAnchor({0.5f, 0.5f});
    stencil.setPosition({0, 0});

    const float width = stencil.size().width;
    spark_ = &make<MaskedSprite>(shine, stencil);
    spark_->setAnchor({0.5f, 0.5f});
    spark_->setPosition({-width, 0});
    spark_->run(act::forever(act::sequence(act::moveTo(SWEEP, {width, 0}), act::delay(REST),
                                           act::moveTo(Seconds(0), {-width, 0}))));
}
