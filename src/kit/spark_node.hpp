// A shine that sweeps across a node every five seconds, and is seen only on what that node shows.
#pragma once

#include "engine/scene/node.hpp"

// The target's middle lies at this node's position.
class SparkNode : public Node
{
public:
    explicit SparkNode(NodePtr target, std::string_view shine = "ui/shine");

    [[nodiscard]] const Node& spark() const { return *spark_; }

private:
    Node* spark_;
};
