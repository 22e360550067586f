#pragma once

/// Moves something while its screen comes and goes. The screen finds it on its object, or below.
class IScreenTweener {
public:
    virtual ~IScreenTweener() = default;

    virtual bool _pIsAutoTweenIn() const = 0;
    virtual bool _pIsAutoTweenOut() const = 0;
    /// Seconds. Below 0 when it has no fixed length: it then calls EndTweenIn, or EndTweenOut, of the screen itself.
    virtual float _pAutoTweenInDuration() const = 0;
    virtual float _pAutoTweenOutDuration() const = 0;
    /// Whether the next screen waits for the way out.
    virtual bool _pIsAutoTweenOutBlocking() const = 0;
    virtual bool _pIsTweeningIn() const = 0;
    virtual bool _pIsTweeningOut() const = 0;

    virtual void BeginAutoTweenIn() = 0;
    virtual void BeginAutoTweenOut() = 0;
    /// Jumps to where the running movement ends.
    virtual void ForceEndTween() = 0;
};
