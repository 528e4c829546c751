package zevratest;

import com.tavrin.jqe.bean.PropInfo;
import com.tavrin.jqe.bean.ZevraBeanInterface;

/** Gives the description of Sample what the introspector never puts there. */
public final class Tampering {
    private static final int CAN_SET = 1 << 1, HAS_DEFAULT = 1 << 2, RESETS = 1 << 4, OBSOLETE = 2;

    public static void alter(ZevraBeanInterface description) {
        for (PropInfo property : description.getPropInfos()) {
            switch (property.name) {
                case "count", "level", "text", "large" -> property.access = CAN_SET | HAS_DEFAULT | RESETS;
                case "flag" -> property.access = 0;
                case "tiny" -> property.propType = OBSOLETE;
                case "small" -> property.simpleProp = false;
                default -> {}
            }
        }
        description.getEventInfos()[1].eventName = null;
    }
}
