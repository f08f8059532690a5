/*
 * Lets a test write layouts and pieces as files into a temporary folder and see them on the
 * screen. SetUp makes that folder the resource root and writes the Root layout, Show writes a
 * layout and makes it at once, Touch and Tap play input frame by frame, and Place reads back where
 * an element ended up. Scene, resources, input and clock are shared by all tests, so TearDown
 * resets them.
 */
#pragma once
// Shows layouts that a test writes itself, on a screen of 1920 x 1080.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/TemporaryFolder.h"
#include "engine/scene/Resources.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PlayedFrames.h"

class CanvasTest : public testing::Test, protected PlayedFrames {
protected:
    void SetUp() override {
        Layouts::Ink("paper");  // loads the game's inks before the root changes
        Resources::SetRoot(folder.Path());
        std::filesystem::create_directories(folder / "ui/layouts");
        std::filesystem::create_directories(folder / "ui/pieces");
        Write("Root", R"({"anchor": [0, 0, 1, 1], "children": [
            {"name": "safeAreaRectTransform", "anchor": [0, 0, 1, 1]},
            {"name": "canvasPopupsParentTransform", "anchor": [0, 0, 1, 1], "order": 1000},
            {"name": "uiCamera", "class": "Camera", "set": {"canvas": true}}]})");
        Input::SetIsMouse(false);
    }
    void TearDown() override {
        Scene::Close();
        Resources::Clear();
        Resources::SetRoot(assets);
        Input::Clear();
        Clock::Reset();
    }

    void Write(const std::string& name, const std::string& json) {
        // The stream is a temporary, so the file is closed at the end of the statement, before
        // Show loads it.
        std::ofstream(folder / ("ui/layouts/" + name + ".json")) << json;
    }
    void WritePiece(const std::string& name, Vector2 size, const std::string& data = "") {
        std::ofstream(folder / ("ui/pieces/" + name + ".svg")) << Format(
            "<svg viewBox=\"0 0 {0} {1}\" width=\"{0}\" height=\"{1}\" {2}>"
            "<rect width=\"{0}\" height=\"{1}\" fill=\"#FFFFFF\"/></svg>",
            size.x, size.y, data);
    }
    Ref<SceneObject> Show(const std::string& json, const std::string& name = "Shown") {
        Write(name, json);
        return Layouts::Make(name);
    }

    // Where an element is on the screen: "left bottom right top".
    static std::string Place(std::string_view path) {
        Ref<Element> element = Ui::FindElement(path);
        if (!element) return "nowhere";
        const std::array<Vector2, 4> corners = element->WorldCorners();
        // The box around all four corners also fits turned or mirrored elements. World coordinates
        // start at the screen's centre: corners (-100, -50) and (100, 50) give "860 490 1060 590".
        Rect place = Rect::Nothing();
        for (Vector2 corner : corners) place.Add(corner + Vector2(960, 540));
        return Format("{} {} {} {}", std::round(place.min.x), std::round(place.min.y),
                      std::round(place.max.x), std::round(place.max.y));
    }

    static void Touch(TouchPhase phase, Vector2 position, int finger = 0) {
        // Each touch gets a frame of its own, so a tap begins and ends in different frames.
        Input::SendTouch(finger, phase, position);
        Frame();
    }
    static void Tap(Vector2 position) {
        Touch(TouchPhase::Began, position);
        Touch(TouchPhase::Ended, position);
    }

    TemporaryFolder folder;

private:
    // Read while the fixture is constructed, before SetUp changes the root.
    std::string assets = Resources::Root();
};
