#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Resources.h"

namespace Engine {

class NodeGraph;

// One step of a graph. It has one input, and named outputs that lead to any number of other nodes.
class Node : public Object {
public:
    using Nodes = std::vector<Ref<Node>>;

    // Unique in its graph.
    std::string Name() const override { return name; }
    NodeGraph* Graph() const { return graph; }
    Vector2 Position() const { return position; }  // on a chart of the graph

    // In order. A node with more than "output" says so here.
    virtual std::span<const std::string_view> OutputPorts() const;
    const Nodes& Outputs(std::string_view port) const;
    const Nodes& Inputs() const { return inputs; }
    void Connect(std::string_view port, Node* to);

protected:
    virtual void Init() {}  // once, when its graph is whole

private:
    friend class NodeGraph;
    std::string name;
    Vector2 position{0, 0};
    OrderedMap<std::string, Nodes> connections;
    Nodes inputs;
    Ref<NodeGraph> graph;

    BOOST_DESCRIBE_CLASS(Node, (Object), (), (), (name, position, connections))
};

// An asset that owns nodes. They may keep state and own subscriptions: a loaded graph ends with the scene, and so does
// all content that refers to one, so whoever asks for it in the next scene gets it as it was written.
//
//   {"class": "SequenceGraph", "source": "Story/Monday@Arrival", "nodes": [
//       {"class": "NodeWaitForSeconds", "name": "Wait", "connections": {"output": ["@Bell"]}},
//       {"class": "NodePlaySound", "name": "Bell"}]}
class NodeGraph : public Asset {
public:
    const std::vector<std::unique_ptr<Node>>& Nodes() const { return nodes; }
    Node* Find(std::string_view nodeName) const;

    // None when the class is no node that can be made.
    Node* AddNode(const ClassInfo& type, std::string nodeName);
    template <class T>
    T* AddNode(std::string nodeName) {
        return static_cast<T*>(AddNode(*ClassSlot<T>::info, std::move(nodeName)));
    }

    void OnEnable() override;

private:
    std::vector<std::unique_ptr<Node>> nodes;

    BOOST_DESCRIBE_CLASS(NodeGraph, (Asset), (), (), ())
};

}  // namespace Engine
