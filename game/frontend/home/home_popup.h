#pragma once

// A component below home that opens over it by a tap. Going back closes it, before it means anything else.
class HomePopup {
public:
    virtual bool CloseIfOpen() = 0;  // false: it wasn't

protected:
    ~HomePopup() = default;
};
