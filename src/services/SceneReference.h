/*
 * Holds a scene's name, path and build index, filled through the described members and read-only
 * to other code.
 */
#pragma once

#include <string>

#include "engine/register/Register.h"

// How authored content can name a scene.
class SceneReference {
public:
    const std::string& name() const { return m_Name; }
    const std::string& path() const { return m_Path; }
    int buildIndex() const { return m_BuildIndex; }
    // Index 0 counts as in the build; only negative ones don't.
    bool isInBuild() const { return m_BuildIndex >= 0; }

private:
    std::string m_Name;
    std::string m_Path;
    int m_BuildIndex = 0;

    BOOST_DESCRIBE_CLASS(SceneReference, (), (), (), (m_Name, m_Path, m_BuildIndex))
};
