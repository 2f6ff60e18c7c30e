#pragma once

#include <vector>

#include "sequences/SequenceBaseNode.h"

// A piece of the story, as nodes that follow each other. One player at a time plays it.
class SequenceBaseGraph : public Engine::NodeGraph, public IValidatable {
public:
    // The node of another graph that plays this one.
    Engine::Ref<SequenceBaseNode> source;

    SequencePlayer* Player() const;
    void SetPlayer(SequencePlayer* value);

    // Its nodes of one kind, in order.
    template <class T = SequenceBaseNode>
    std::vector<T*> NodesOf() const {
        std::vector<T*> found;
        for (const auto& node : Nodes()) {
            if (auto* one = dynamic_cast<T*>(node.get())) found.push_back(one);
        }
        return found;
    }
    // None when there is no such place in its list.
    SequenceBaseNode* NodeAt(int index) const;

    // Logs every node that fails.
    bool Validate() override;

private:
    Engine::Ref<SequencePlayer> player;

    BOOST_DESCRIBE_CLASS(SequenceBaseGraph, (Engine::NodeGraph), (source), (), ())
};

// One day: its tasks, and the nodes that play its cut-scenes.
class DayGraph : public SequenceBaseGraph {
public:
    // None when the story has no such day, or it can't be loaded. Defined with the chapters, which know where days are.
    static DayGraph* Load(int chapterIdx, int partIdx);

    BOOST_DESCRIBE_CLASS(DayGraph, (SequenceBaseGraph), (), (), ())
};

// One cut-scene.
class SequenceGraph : public SequenceBaseGraph {
public:
    bool Validate() override { return source && SequenceBaseGraph::Validate(); }

    BOOST_DESCRIBE_CLASS(SequenceGraph, (SequenceBaseGraph), (), (), ())
};
