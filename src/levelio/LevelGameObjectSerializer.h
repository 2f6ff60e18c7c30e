#pragma once

#include "levelio/LevelRecords.h"

namespace Gemvale::Serialization {

// Makes the scene objects of a level from the text of its file, and a record from a level that stands in the scene.
// What can't be built leaves nothing behind: the log says why, and the answer is none.
class LevelGameObjectSerializer {
public:
    // A text may hold a whole level or a single board.
    static Engine::SceneObject* DeserializeLevelDataToGameObjectFromStringText(const std::string& text,
                                                                               Engine::SceneObject* parent = nullptr);
    static Engine::SceneObject* DeserializeLevelDataOrBoardDataToGameObjectFromStringText(
        const std::string& text, Engine::SceneObject* parent = nullptr);
    static Engine::SceneObject* DeserializeBoardDataToGameObjectFromStringText(const std::string& text,
                                                                               Engine::SceneObject* parent);

    static Engine::SceneObject* DeserializeLevelDataOrBoardDataToGameObjectFromPath(const std::string& path,
                                                                                    Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeLevelDataToGameObjectFromPath(const std::string& path,
                                                                         Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeBoardDataToGameObjectFromPath(const std::string& path,
                                                                         Engine::SceneObject* parent);

    // Without cells and controllers, to show what the level is about.
    static Engine::SceneObject* DeserializeLevelDataInfoToGameObjectFromStringText(const std::string& text,
                                                                                   Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeBoardDataInfoToGameObjectFromStringText(const std::string& text,
                                                                                   Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeLevelDataInfoToGameObject(LevelDataInfoSO* level,
                                                                     Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeBoardDataInfoToGameObject(BoardDataInfoSO* board,
                                                                     Engine::SceneObject* parent);

    static Engine::SceneObject* DeserializeLevelDataToGameObject(AbstractLevelSO* level, Engine::SceneObject* parent);
    static Engine::SceneObject* DeserializeBoardDataToGameObject(BoardDataInfoSO* board, Engine::SceneObject* parent);
    // The same, but a fault is thrown as an Engine::ContentError; nothing of the board then stays.
    static Engine::SceneObject* BuildBoard(BoardDataInfoSO& board, Engine::SceneObject* parent);

    static Engine::SceneObject* FindLevelGameObjectInScene();
    static LevelData* CreateEmptyLevelData(Engine::SceneObject* parent);
    static BoardData* CreateEmptyBoardData(const std::string& templateId, Engine::SceneObject* parent);

    // A copy of a set's template, placed below the parent; none when the set has no such template.
    template <class T>
    static T* InstantiateItemById(const BaseSet* set, const std::string& id, Engine::SceneObject* parent) {
        return Place(set ? set->InstantiatePrefabById<T>(id) : nullptr, parent);
    }
    // The same with the record applied to it.
    template <class T>
    static T* DeserializeSetItemById(const BaseSet* set, ISerializableObject& record, const std::string& id,
                                     Engine::SceneObject* parent) {
        return Fill(InstantiateItemById<T>(set, id, parent), record);
    }
    template <class T>
    static T* DeserializeSetItem(const BaseSet* set, ISerializableObject& record, const std::string& name,
                                 Engine::SceneObject* parent) {
        return Fill(Place(set ? set->InstantiatePrefab<T>(name) : nullptr, parent), record);
    }

    static std::shared_ptr<LevelDataSO> SerializeLevelDataFromGameObject(Engine::SceneObject* level);
    static std::shared_ptr<BoardDataSO> SerializeBoardDataFromGameObject(Engine::SceneObject* board);
    // The same into a file.
    static void SerializeLevelDataFromGameObject(Engine::SceneObject* level, const std::string& path);
    static void SerializeBoardDataFromGameObject(Engine::SceneObject* board, const std::string& path);

private:
    template <class T>
    static T* Place(T* item, Engine::SceneObject* parent) {
        if (item) item->Host()->SetParent(parent, false);
        return item;
    }
    template <class T>
    static T* Fill(T* item, ISerializableObject& record) {
        if (item) record.Deserialize(item);
        return item;
    }
};

}  // namespace Gemvale::Serialization
