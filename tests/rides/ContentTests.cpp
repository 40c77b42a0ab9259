#include "engine/assets/Resources.h"
#include "game/StartUp.h"
#include "game/foundation/events/ChannelListeners.h"

#include <gtest/gtest.h>

TEST(Content, EveryDataAssetCanBeRead) {
    StartUp::Run(StartUpWave::Registration);
    EXPECT_EQ(engine::Resources::CheckContent(), 0);
}

TEST(Content, HasTheChannelsThatComponentsListenTo) {
    StartUp::Run(StartUpWave::Registration);
    for (const foundation::ChannelRow& row : foundation::ChannelListeners::GetRows()) {
        EXPECT_TRUE(engine::Resources::LoadAny(row.channel)) << row.channel;
    }
}
