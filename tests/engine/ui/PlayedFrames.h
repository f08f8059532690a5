#pragma once
// Frames as a player's device runs them: touches first, then the scene.

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Widgets.h"

class PlayedFrames {
protected:
    static void Frame(double seconds = 1.0 / 60) {
        Scene::Frame frame;
        frame.realSeconds = seconds;
        frame.input = [] {
            Input::Sample();
            Ui::DispatchTouches();
        };
        Scene::RunFrame(frame);
    }
    static void Pass(double seconds) {
        for (double end = Clock::RealTime() + seconds - 0.005; Clock::RealTime() < end;) Frame();
    }
};
