#pragma once

#include "elements/DefaultTile.h"
#include "engine/Math.h"

namespace Gemvale::Core::BoardElement {

// A tile that covers a block of cells, downwards and to the right of its own. In each of them stands a slave, which
// takes what happens there.
class SizedTile : public DefaultTile {
public:
    Engine::Vector2 size{1, 1};  // columns, rows
    Engine::Ref<Engine::SceneObject> slavePrefab;
    std::vector<Engine::Ref<SizedTileSlave>> slaves;

    void Initiated() override;

    virtual SizedTileSlave* CreateSlave(Match3BoardPiece* piece, int index);

private:
    BOOST_DESCRIBE_CLASS(SizedTile, (DefaultTile), (size, slavePrefab), (), ())
};

// Stands in one of the cells that a larger tile covers.
class SizedTileSlave : public DefaultTile {
public:
    Engine::Ref<SizedTile> owner;  // the larger tile; who holds the slave itself is Match3BoardElement::owner
    Engine::Ref<Match3BoardPiece> piece;
    Engine::Event<SizedTileSlave*> OnPreDestroyAffected;
    Engine::Event<SizedTileSlave*> OnSlaveRetained;

    void Retain(Engine::Object* retainer, bool forceRetain) override;
    bool PreDestroy() override;
    bool CanBeTargeted(Engine::Object* source) const override;

    void Init(SizedTile* owner, Match3BoardPiece* piece, int index);
    int Index() const { return index; }
    void SetIndex(int value) { index = value; }

private:
    int index = 0;

    BOOST_DESCRIBE_CLASS(SizedTileSlave, (DefaultTile), (Index, SetIndex), (), ())
};

}  // namespace Gemvale::Core::BoardElement
