#pragma once

#include <map>

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// Makes tiles from a plain list of templates, where there is no board with a catalogue.
class TileProvider : public Engine::Component {
public:
    TileList tilesPrefabs;

    void OnEnable() override;
    virtual DefaultTile* GetTile(Types::TileType tileType, TileColorType tileColor);

protected:
    std::map<TileColorType, TileList> tilePrefabsByColor;
    std::map<Types::TileType, TileList> tilePrefabsByType;

private:
    BOOST_DESCRIBE_CLASS(TileProvider, (Engine::Component), (tilesPrefabs), (), ())
};

}  // namespace Gemvale::Core::Data
