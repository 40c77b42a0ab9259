#include "engine/assets/Resources.h"
#include "game/StartUp.h"

#include <gtest/gtest.h>

TEST(Content, EveryDataAssetCanBeRead) {
    StartUp::Run(StartUpWave::Registration);
    EXPECT_EQ(engine::Resources::CheckContent(), 0);
}
