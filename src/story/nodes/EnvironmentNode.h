#pragma once

#include "story/nodes/ObjectNodes.h"

// Sets the time of day on the map, and switches the lamps.
class EnvironmentNode : public InstantActionNode {
public:
    // All but the day are places in the environment's lists of materials.
    enum class EnvironmentType { Day = -1, Night, Afternooon, Sunrise };
    BOOST_DESCRIBE_NESTED_ENUM(EnvironmentType, Day, Night, Afternooon, Sunrise)

    struct EnvironmentConfig {
        EnvironmentType environment = EnvironmentType::Night;
        bool lights = false;

        BOOST_DESCRIBE_CLASS(EnvironmentConfig, (), (environment, lights), (), ())
    };

    EnvironmentConfig environmentConfig;

private:
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(EnvironmentNode, (InstantActionNode), (environmentConfig), (), ())
};
