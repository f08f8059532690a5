#pragma once
// Interface of popups that show how a stage has ended.
class IResultScreen {
public:
    virtual ~IResultScreen() = default;
    virtual void Init(bool isWin) = 0;
};
