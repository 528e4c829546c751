package com.tavrin.jqe.bean;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Host;
import java.awt.Component;
import java.awt.Window;
import java.beans.BeanInfo;
import java.beans.IntrospectionException;
import java.beans.Introspector;
import java.beans.PropertyDescriptor;
import java.util.Arrays;
import java.util.Comparator;
import java.util.HashMap;
import java.util.IdentityHashMap;
import java.util.Map;
import java.util.Set;
import java.util.concurrent.Callable;

/**
 * A Java class that serves as a graphics class: its description, and its objects by their bean index. For the
 * interpreter thread only. The other end is peers/java/beans/.
 */
public final class ZevraBeanInterface {
    /** These would replace properties that the library itself relies on. */
    private static final Set<String> RESERVED = Set.of("class", "type", "parent", "children", "beingdeleted");

    private static final Map<Object, Integer> indices = new IdentityHashMap<>();

    private final Class<?> type;
    private final PropInfo[] properties;
    private final EventInfo[] events;
    private final Map<Integer, BeanInstance> instances = new HashMap<>();

    /** The extra text has no meaning here. */
    public ZevraBeanInterface(String extra, String className) throws Exception {
        type = Host.findClass(className);
        BeanInfo description = onOwnThread(() -> Introspector.getBeanInfo(type));
        if (description == null) throw new IntrospectionException("The wait for " + className + " was cut short.");
        properties = Arrays.stream(description.getPropertyDescriptors())
                         .filter(ZevraBeanInterface::isShown)
                         .map(PropInfo::new)
                         .toArray(PropInfo[]::new);
        // The introspector's order varies from run to run, and the order decides the names of repeated events.
        events = Arrays.stream(description.getEventSetDescriptors())
                     .filter(set -> set.getAddListenerMethod() != null && set.getRemoveListenerMethod() != null)
                     .flatMap(set -> Arrays.stream(set.getListenerMethods()).map(method -> new EventInfo(set, method)))
                     .sorted(Comparator.comparing((EventInfo event) -> event.set.getName())
                                 .thenComparing(event -> event.eventName)
                                 .thenComparing(event -> event.method.toString()))
                     .toArray(EventInfo[]::new);
    }

    private static boolean isShown(PropertyDescriptor property) {
        return (property.getReadMethod() != null || property.getWriteMethod() != null)
            && RESERVED.stream().noneMatch(property.getName()::equalsIgnoreCase);
    }

    public Class<?> getBeanClass() {
        return type;
    }

    public PropInfo[] getPropInfos() {
        return properties;
    }

    public EventInfo[] getEventInfos() {
        return events;
    }

    public MethodInfo[] getMethodInfos() {
        return new MethodInfo[0];
    }

    /** Returns null if an interrupt or the loss of the display ends the wait for a component. */
    public Object makeBeanInstance(int index) throws Exception {
        Object bean = onOwnThread(() -> type.getConstructor().newInstance());
        if (bean != null) add(new BeanInstance(bean, index, true));
        return bean;
    }

    public void addBeanInstance(Object bean, int index) {
        add(new BeanInstance(type.cast(bean), index, false));
    }

    private void add(BeanInstance instance) {
        instances.put(instance.index, instance);
        indices.put(instance.bean, instance.index);
    }

    /**
     * Takes the listeners off and drops the waiting events. A window that was made here is closed if its object was
     * deleted, and not merely released.
     */
    public void removeBeanInstance(int index, boolean deleted, boolean unused) {
        BeanInstance instance = instances.remove(index);
        if (instance == null) return;
        indices.remove(instance.bean);
        ZevraCallbackInterface.forget(instance);
        if (deleted && instance.isOwned && instance.bean instanceof Window window) EventThread.post(window::dispose);
    }

    /** Returns 0 for an object that no graphics object stands for. */
    public static int getBeanIndex(Object object) {
        return indices.getOrDefault(object, 0);
    }

    /** The parent is null for a graphics object that is no bean. */
    public boolean canChildParentRelationshipExist(Object child, Object parent) {
        return true;
    }

    /** The tree of graphics objects has no counterpart among the Java objects. */
    public void setBeanParent(Object child, Object parent) {}

    BeanInstance instanceAt(int index) {
        return instances.get(index);
    }

    /** Components belong to the event thread. */
    <T> T onOwnThread(Callable<T> task) throws Exception {
        return Component.class.isAssignableFrom(type) ? EventThread.query(task, null) : task.call();
    }
}
