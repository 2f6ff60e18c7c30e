#pragma once

#include "board/spawning/RuleEntryProperties.h"
#include "core/UseFramework.h"

// What a level's author can set on the ordinary tiles that a spawner makes.
class QP_DefaulTileRuleEntryProperties : public RuleEntryProperties {
    BOOST_DESCRIBE_CLASS(QP_DefaulTileRuleEntryProperties, (RuleEntryProperties), (), (), ())
};
