// Part of the precompiled header: instantiates the assertion templates that most tests use, so that they are
// compiled once for all.
#pragma once

#include <gmock/gmock.h>

using Texts = std::vector<std::string>;

// Never called.
inline void UseExpectations(const nlohmann::ordered_json& json, const Texts& texts,
                            const std::vector<int>& numbers) {
    EXPECT_EQ(json, json);
    EXPECT_EQ(json, 1);
    EXPECT_EQ(json, 1u);
    EXPECT_EQ(json, 1.0);
    EXPECT_EQ(json, true);
    EXPECT_EQ(json, "text");
    EXPECT_EQ(json, texts[0]);
    EXPECT_EQ(texts, texts);
    EXPECT_THAT(texts, testing::IsEmpty());
    EXPECT_THAT(texts, testing::ElementsAre("text"));
    EXPECT_THAT(numbers, testing::ElementsAre(1));
}
