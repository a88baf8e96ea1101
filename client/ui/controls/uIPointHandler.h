#pragma once

#include "engine/events/EventHandlers.h"

// For components that handle all events of a pointer on their object, except drags and scrolling.
class uIPointHandler
    : public PointerEnterHandler,
      public PointerDownHandler,
      public PointerClickHandler,
      public PointerUpHandler,
      public PointerExitHandler {};
