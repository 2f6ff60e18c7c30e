/*
 * Holds named nodes and the connections between them. Nodes read from a file know only their
 * outputs; OnEnable() checks these and makes them again through Connect(), which also fills in the
 * inputs at the other end.
 */
#include "engine/content/NodeGraph.h"

#include "engine/register/Register.h"
#include "engine/system/Log.h"

REGISTER_CLASS(Engine::Node)
REGISTER_CLASS(Engine::NodeGraph)

namespace Engine {

std::span<const std::string_view> Node::OutputPorts() const {
    static constexpr std::string_view ports[] = {"output"};
    return ports;
}

const Node::Nodes& Node::Outputs(std::string_view port) const {
    static const Nodes none;
    const Nodes* found = connections.Find(std::string(port));
    return found ? *found : none;
}

void Node::Connect(std::string_view port, Node* to) {
    // Both nodes must belong to the same graph and the port must exist. Connecting the same pair
    // twice gives two connections.
    assert(to->graph == graph && std::ranges::count(OutputPorts(), port) == 1);
    connections[std::string(port)].push_back(to);
    to->inputs.push_back(this);
}

Node* NodeGraph::Find(std::string_view nodeName) const {
    const auto found = std::ranges::find_if(nodes, [&](const auto& node) { return node->name == nodeName; });
    return found == nodes.end() ? nullptr : found->get();
}

Node* NodeGraph::AddNode(const ClassInfo& type, std::string nodeName) {
    // Checked before anything is made, because the cast below relies on the class being a node.
    if (type.IsAbstract() || !type.IsA(ClassOf<Node>())) return nullptr;
    Node* node = nodes.emplace_back(static_cast<Node*>(type.CreateObject())).get();
    node->name = std::move(nodeName);
    node->graph = this;
    return node;
}

// A file says only where connections lead.
void NodeGraph::OnEnable() {
    for (const auto& node : nodes) {
        const auto complain = [&](const std::string& what) { Log::Error(Path() + ".json: \"" + node->name + what); };
        // Takes the connections out of the node first, since Connect() adds to the same map. What
        // is faulty isn't put back.
        for (const auto& [port, targets] : std::exchange(node->connections, {})) {
            if (std::ranges::count(node->OutputPorts(), port) == 0) {
                complain("\" has no port \"" + port + "\"");
                continue;
            }
            for (Node* target : targets) {
                if (!target) continue;  // the reader has said so
                if (target->graph == this) {
                    node->Connect(port, target);
                } else {
                    complain("\" leads into another graph");
                }
            }
        }
    }
    // In a loop of its own, so that each node finds all connections made.
    for (const auto& node : nodes) node->Init();
}

}  // namespace Engine
