import { afterEach, expect, test, vi } from "vitest";
import { EnRoute } from "./enRoute";

afterEach(() => void vi.useRealTimers());

test("a value just sent holds until replication brings it back, or a later one from elsewhere", () => {
  const enRoute = new EnRoute<string>();
  expect(enRoute.actuelle("a", 1)).toBe("a");
  enRoute.noter("b", 1);
  enRoute.noter("c", 1);
  // The store still holds the first, then the second.
  expect([enRoute.actuelle("a", 1), enRoute.actuelle("b", 2)]).toEqual(["c", "c"]);
  // Somebody has taken the change back: the value is the first one again.
  expect(enRoute.actuelle("a", 4)).toBe("a");
});

test("a value that never comes back is given up: the server may have had nothing to change", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const enRoute = new EnRoute<string>();
  enRoute.noter("b", 1);
  vi.advanceTimersByTime(29_000);
  expect(enRoute.actuelle("a", 1)).toBe("b");
  vi.advanceTimersByTime(2_000);
  expect(enRoute.actuelle("a", 1)).toBe("a");
});
