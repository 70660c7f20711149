#include "kit/guide.hpp"

#include "engine/scene/node.hpp"
#include "model/session.hpp"

void announce(GuideEvent event, Node* target)
{
    session().signals.raise(GuideAnnounced{event, Weak<Node>(target)});
}
