#pragma once

#include "engine/events/EventHandlers.h"

// For components that follow a pointer through all it does to their object.
class uIPointHandler
    : public PointerEnterHandler,
      public PointerDownHandler,
      public PointerClickHandler,
      public PointerUpHandler,
      public PointerExitHandler {};
