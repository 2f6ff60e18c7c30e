#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "story/Output.h"
#include "story/Stage.h"

namespace Story {

// What all scenes of a day share while they are written, one after the other.
struct Day {
    Output& output;
    std::string name;                                // "Monday"
    std::string bundle;                              // "chapter0"
    std::map<std::string, Engine::Vector3> onStage;  // who has been put on the map, and where
    std::set<std::string> seated;                    // who of them sits

    std::string Path() const { return "Story/" + name; }
    std::string AddText(const Line& line, const std::string& key, const std::string& text) {
        return output.AddText(line, bundle, key, text);
    }
};

// Turns the steps of one cut-scene, or of one scene inside a mini-game, into its graph.
class CutScene {
public:
    struct Setting {
        std::string name;                  // unique in its day
        std::string source;                // the node that plays it
        std::string task;                  // that it finishes, if any
        std::vector<std::string> unlocks;  // the tasks that follow it
        bool isInMiniGame = false;
    };

    // Gives the graph's path.
    static std::string Write(Day& day, const Setting& setting, const std::vector<Line>& steps);

private:
    using Ends = Graph::Ends;

    // What a step leaves behind decides where it may stand.
    enum class Effect {
        Passing,   // nothing: anywhere
        Replayed,  // something that a skip or a restart sets up again: not in a branch, of which a replay takes all
        Asking,    // nothing, but it needs the screen: ends the conversation
        Lasting,   // something that only playing it brings about: ends the conversation, and not in a branch
    };
    struct Verb {
        std::string_view word;
        Effect effect;
        Ends (CutScene::*write)(Words&, const Ends&);
    };
    static const Verb* FindVerb(std::string_view word);  // none for a word that is no step

    struct Speech {
        int node;
        std::string speaker;                       // none in a tip
        std::map<std::string, std::string> faces;  // paths of expressions, by character
    };
    struct Conversation {
        int setup;
        std::string id;
        std::vector<std::string> speakers;
        std::map<std::string, Engine::Vector3> standing;  // at its first line
        std::vector<Speech> lines;
    };

    CutScene(Day& day, const Setting& setting);

    Ends Steps(const std::vector<Line>& steps, Ends ends);
    Ends Step(const Line& line, const Ends& after, bool isAlone);
    void Admit(const Line& line, Effect effect, bool isAlone);
    Ends Aside(const std::vector<Line>& steps, const Ends& after);
    Ends Branch(Words& words, Graph::End port);
    Ends Add(const Words& words, const std::string& nodeClass, Json members, const Ends& after);
    std::string NewKey(const std::string& kind);

    Ends Speak(Words& words, const Ends& after);
    Ends Tip(Words& words, const Ends& after);
    Ends AddLine(Words& words, const std::string& nodeClass, Json members, Speech speech, Ends after);
    Ends BeginConversation(const Line& line, const Ends& after);
    void EndConversation();

    void ExpectOnStage(const Line& line, const std::string& who) const;
    std::string Somebody(Words& words) const;
    Engine::Vector3 Whereabouts(const Line& line, const std::string& name) const;
    Json Destination(Words& words, const std::string& who);
    Json Request(Words& words) const;
    Json Companion(Words& words, const std::string& role) const;
    Ends Answer(const Line& line, Graph::End port, const std::string& letter, const std::string& questionKey);

    Ends Place(Words&, const Ends&);
    Ends Walk(Words&, const Ends&);
    Ends Leave(Words&, const Ends&);
    Ends Do(Words&, const Ends&);
    Ends Rest(Words&, const Ends&);
    Ends Sit(Words&, const Ends&);
    Ends Stand(Words&, const Ends&);
    Ends Say(Words&, const Ends&);
    Ends Wear(Words&, const Ends&);
    Ends Look(Words&, const Ends&);
    Ends Shake(Words&, const Ends&);
    Ends Wait(Words&, const Ends&);
    Ends Sound(Words&, const Ends&);
    Ends Switch(Words&, const Ends&);
    Ends Remove(Words&, const Ends&);
    Ends Swap(Words&, const Ends&);
    Ends Make(Words&, const Ends&);
    Ends Animate(Words&, const Ends&);
    Ends Time(Words&, const Ends&);
    Ends Curtain(Words&, const Ends&);
    Ends Mask(Words&, const Ends&);
    Ends Choose(Words&, const Ends&);
    Ends Done(Words&, const Ends&);
    Ends Unlock(Words&, const Ends&);
    Ends Ask(Words&, const Ends&);
    Ends Taste(Words&, const Ends&);
    Ends Play(Words&, const Ends&);
    Ends Photo(Words&, const Ends&);
    Ends Name(Words&, const Ends&);
    Ends Companions(Words&, const Ends&);
    Ends Postcard(Words&, const Ends&);
    Ends Milestone(Words&, const Ends&);
    Ends Hush(Words&, const Ends&);

    Day& day;
    const Setting& setting;
    Graph graph;
    std::optional<Conversation> conversation;
    std::map<std::string, int> keys;  // how many of each kind were given out
    bool isInBranch = false;
    bool isAside = false;
    bool isDone = false;
};

}  // namespace Story
